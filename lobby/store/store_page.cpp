// The lobby's store page.
#include "store_page.h"

#include "banners.h"
#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "diamond_shop.h"
#include "engine/date.h"
#include "engine/grid.h"
#include "engine/scroll_view.h"
#include "engine/state.h"
#include "lobby/offers/videos.h"
#include "lobby/shell/badges.h"
#include "lobby/shell/busy.h"
#include "lobby/shell/countdown.h"
#include "lobby/shell/lobby.h"
#include "net/answers.h"
#include "net/server_clock.h"
#include "net/web_page.h"
#include "offer_card.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"

using namespace GameDataManager;

namespace ProcessButton {
namespace {

PerLogin<int> selectStoreTab{starterPacks};

void SelectStoreTab(int tab);

std::vector<std::pair<int, Offer>> offersOf(int tab) {
  std::vector<std::pair<int, Offer>> offers;
  for (int row = 1; row < rows(Table::StoreTemplate); ++row)
    if (!cell(StoreTemplate_::id, row).empty() && cell(StoreTemplate_::tab, row) == cell(StoreTabTemplate_::tab, tab))
      if (auto offer = offerOf(row)) offers.emplace_back(row, std::move(*offer));
  return offers;
}

const StoreTab* customTab(int tab) {
  for (const StoreTab& custom : StoreTabs::all())
    if (custom.tab == tab && custom.draw) return &custom;
  return nullptr;
}

int dotCount(int tab) {
  int dot = 0;
  for (const StoreTab& custom : StoreTabs::all())
    if (custom.tab == tab && custom.dot) dot += custom.dot();
  return dot;
}

// True if the tab has something to sell. The starter packs disappear once the player has bought all of them.
bool sells(int tab) {
  if (const StoreTab* custom = customTab(tab)) return !custom->sells || custom->sells();
  const auto offers = offersOf(tab);
  const auto isOpen = [](const auto& offer) { return offer.second.whyClosed.empty(); };
  return tab == starterPacks ? std::ranges::any_of(offers, isOpen) : !offers.empty();
}

// Returns the tabs that have something to sell.
std::vector<int> tabs() {
  std::vector<int> tabs;
  for (int tab = 1; tab < rows(Table::StoreTabTemplate); ++tab)
    if (!cell(StoreTabTemplate_::id, tab).empty() && sells(tab)) tabs.push_back(tab);
  return tabs;
}

void drawTabs(Node page, const std::vector<int>& all) {
  const Node grid = page.find("Shelf/AllTap/TapGrid");
  clear(grid);
  for (const int tab : all) {
    const Node button = GetPrefabsBase("MenuTap/StoreTap_Item", grid);
    for (const char* name : {"PackName", "Thumb/PackName"})
      button.text(name, GetStoreTabTemplateData(tab, StoreTabTemplate_::tabName));
    button.show("Thumb", tab == selectStoreTab);
    button.show("Dot", dotCount(tab) > 0);
    onClick(button, SelectStoreTab, tab);
  }
  grid.get<Grid>()->reposition();
  const auto place = std::ranges::find(all, *selectStoreTab) - all.begin();
  grid.getAbove<ScrollView>()->showInMiddle(grid.child(int(place)));
}

// Shows or hides the header above the goods, and moves the goods up if there is none.
void showHeader(Node shelf, bool on) {
  const Node head = shelf.find("Head");
  if (head.shown() == on) return;
  head.show(on);
  constexpr float height = 52;
  growList(shelf.find("Scroll"), on ? -height : height, 0);
}

// On a new day, any request makes the server send the new offers.
// Only visible shops ask; otherwise every client would ask at midnight.
void requestNewStock(int64_t midnight) {
  static PerLogin<int64_t> lastAsked;
  const auto drawn = readDate(split(playerinfo::Data_string[playerinfo::ST_characterdata_string::dailyStore], '#')[0]);
  if (drawn && midnightAfter(*drawn) < midnight && std::exchange(*lastAsked, midnight) != midnight)
    lobby()->after("new stock", 1, [] { sendInBackground(PACKETTYPE::PT_ReddotWorldCheck, ""); });
}

// Draws what is above the goods: the tab's name or, if its offers change daily, the time left and a button for new offers
// now. For boxes, also the link to their odds.
void drawHeader(Node shelf) {
  const bool limited = selectStoreTab == limitedOffer, changesDaily = limited || selectStoreTab == offersOfTheDay;
  const Node renewal = shelf.find("RenewalTime");
  renewal.show(changesDaily);
  const int64_t midnight = midnightAfter(GameManager::GetDatetimeNow());
  countDown(renewal, midnight, "UI_Store_Renewal", handleSaleEnd, "H:mm:ss");
  requestNewStock(midnight);
  using enum playerinfo::ST_characterdata_int;
  const bool free = playerinfo::Data_int[limited ? VipBenefit_LimitStoreRefrash : VipBenefit_DailyStoreRefrash] > 0;
  shelf.show("Reset", changesDaily && free);
  onClick(shelf.find("Reset"), sendtotalpacket, Totalpacket_type::InitStore, limited ? 0 : 1);
  drawVideoButton(shelf.find("Video"), limited ? VideoReward::limitedOffer : VideoReward::offersOfTheDay,
                  changesDaily && !free);
  shelf.show("ChestNotice", selectStoreTab == boxes);
  for (const Node background : shelf.find("Head/StoreNameBg").children())
    background.show(background.name() == cell(StoreTabTemplate_::NameBg, selectStoreTab));
  shelf.show("Head/StoreName", !changesDaily);
  shelf.text("Head/StoreName", GetStoreTabTemplateData(selectStoreTab, StoreTabTemplate_::tabName));
  showHeader(shelf, selectStoreTab != vipPage);  // the VIP page has its own header
}

void SendProbabilityURL() {
  NetworkManager::openWebPage(cell(wire::systemDataTemplateID_::Probabilityinformation, TextManager::languageIndex() + 1));
}

void drawOffers(Node page) {
  const std::string_view open = cell(StoreTabTemplate_::prefab, selectStoreTab);
  for (const Node grid : page.find("Shelf/Scroll/Pack").children()) {
    grid.show(grid.name() == open);
    if (!grid.shown()) clear(grid);
  }
  const Node grid = page.find("Shelf/Scroll/Pack/" + std::string(open));
  if (const StoreTab* custom = customTab(selectStoreTab)) {
    custom->draw(grid);
  } else {
    clear(grid);
    for (const auto& [row, offer] : offersOf(selectStoreTab))
      drawOffer(GetPrefabsBase("MenuTap/" + std::string(cell(StoreTemplate_::prefebs, row)), grid), offer);
    grid.get<Grid>()->reposition();
  }
  drawHeader(page.find("Shelf"));
}

// Draws the banners. If there are none, the shelf moves up.
void updateBanners(Node shelf) {
  const Node banners = shelf.find("TopBanner");
  const bool wereShown = banners.shown();
  drawBanners(banners);
  if (banners.shown() == wereShown) return;
  constexpr float height = 152;
  const float shift = wereShown ? height : -height;
  shelf.place(shelf.position() + Vec2{0, shift});
  growList(shelf.find("Scroll"), 0, shift);
}

void SetStoreReddot(Node) {
  int dots = 0;
  for (const int tab : tabs()) dots += dotCount(tab);
  setBadge(RedDot::store, dots);
}

void SetStoreItem(Node page) {
  const auto all = tabs();
  if (all.empty()) return;
  if (std::ranges::find(all, *selectStoreTab) == all.end()) selectStoreTab = all[0];
  updateBanners(page.find("Shelf"));
  drawOffers(page);
  drawTabs(page, all);  // after drawOffers, which may clear a tab's red dot
  SetStoreReddot(page);
}

void SelectStoreTab(int tab) {
  selectStoreTab = tab;
  const Node page = lobbyPage(UI_STATE::store);
  SetStoreItem(page);
  page.find("Shelf/Scroll").get<ScrollView>()->reset();
}

void redraw() {
  if (curUIState == UI_STATE::store) SetStoreItem(lobbyPage(UI_STATE::store));
}

const bool redraws = (onOffersEnd.add(redraw), true);

void UpdateStore(const GameManager::Record&) {
  if (!lobby()) return;
  SetStoreReddot({});
  redraw();
}

void built(Node page) {
  for (const char* goods : {"Gold", "Dia"})
    onClick(lobbyProfile().find("Goods").find(goods).find("BtnPlus"), OnClickTopGoldAndDiaButton, diamondShop);
  lobbyProfile().show("Goods/Dia/BtnPlus", areDiamondsSold());
  stretchList(page.find("Shelf/Scroll"));
  onClick(page.find("Shelf/ChestNotice"), SendProbabilityURL);
}

// The next visit starts at the first tab.
void left(Node) { selectStoreTab = starterPacks; }

void opened(Node page) {
  isBuying->reset();
  SetStoreItem(page);
  page.find("Shelf/Scroll").get<ScrollView>()->reset();
}

const StoreTabs daily{{.tab = offersOfTheDay, .dot = freeOffers}};
const LobbyPage self{UI_STATE::store, "MenuTap/Store", {.built = built, .opened = opened, .left = left}};
const LobbyPage badge{UI_STATE::lobby, {.opened = SetStoreReddot}};
const RedDotSigns signs{{"DiceLobbyMenu/BtnStoreOff/Notice", RedDot::store}};
const GameManager::Records records{{wire::BT_::UpdateStore, UpdateStore}};

}  // namespace

void OnClickTopGoldAndDiaButton(int storeTabIndex) {
  if (curUIState == UI_STATE::store) return SelectStoreTab(storeTabIndex);
  selectStoreTab = storeTabIndex;
  ChangeUI(UI_STATE::store);
}

}  // namespace ProcessButton
