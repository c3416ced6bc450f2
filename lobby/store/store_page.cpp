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

const StoreTab* ownTab(int tab) {
  for (const StoreTab& own : StoreTabs::all())
    if (own.tab == tab && own.draw) return &own;
  return nullptr;
}

int dotOf(int tab) {
  int dot = 0;
  for (const StoreTab& own : StoreTabs::all())
    if (own.tab == tab && own.dot) dot += own.dot();
  return dot;
}

// True if the tab has something to sell. The starter packs disappear once the player has bought all of them.
bool sells(int tab) {
  if (const StoreTab* own = ownTab(tab)) return !own->sells || own->sells();
  const auto offers = offersOf(tab);
  const auto isOpen = [](const auto& offer) { return offer.second.closed.empty(); };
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
    button.show("Dot", dotOf(tab) > 0);
    onClick(button, SelectStoreTab, tab);
  }
  grid.get<Grid>()->reposition();
  const auto place = std::ranges::find(all, *selectStoreTab) - all.begin();
  grid.getAbove<ScrollView>()->showInMiddle(grid.child(int(place)));
}

// Shows or hides the header above the goods, and moves the goods up if there is none.
void makeRoom(Node shelf, bool forHead) {
  const Node head = shelf.find("Head");
  if (head.shown() == forHead) return;
  head.show(forHead);
  constexpr float height = 52;
  growList(shelf.find("Scroll"), forHead ? -height : height, 0);
}

// On a new day, any request makes the server send the new offers.
// Only visible shops ask; otherwise every client would ask at midnight.
void askForNewStock(int64_t midnight) {
  static PerLogin<int64_t> asked;
  const auto drawn = readDate(split(playerinfo::Data_string[playerinfo::ST_characterdata_string::dailyStore], '#')[0]);
  if (drawn && midnightAfter(*drawn) < midnight && std::exchange(*asked, midnight) != midnight)
    lobby()->after("new stock", 1, [] { sendInBackground(PACKETTYPE::PT_ReddotWorldCheck, ""); });
}

// Draws what is above the goods: the tab's name or, if its offers change daily, the time left and a button for new offers
// now. For boxes, also the link to their odds.
void drawHead(Node shelf) {
  const bool limited = selectStoreTab == limitedOffer, changes = limited || selectStoreTab == offersOfTheDay;
  const Node renewal = shelf.find("RenewalTime");
  renewal.show(changes);
  const int64_t midnight = midnightAfter(GameManager::GetDatetimeNow());
  countDown(renewal, midnight, "UI_Store_Renewal", offersEnd, "H:mm:ss");
  askForNewStock(midnight);
  using enum playerinfo::ST_characterdata_int;
  const bool free = playerinfo::Data_int[limited ? VipBenefit_LimitStoreRefrash : VipBenefit_DailyStoreRefrash] > 0;
  shelf.show("Reset", changes && free);
  onClick(shelf.find("Reset"), sendtotalpacket, Totalpacket_type::InitStore, limited ? 0 : 1);
  drawVideoButton(shelf.find("Video"), limited ? VideoReward::limitedOffer : VideoReward::offersOfTheDay, changes && !free);
  shelf.show("ChestNotice", selectStoreTab == boxes);
  for (const Node ground : shelf.find("Head/StoreNameBg").children())
    ground.show(ground.name() == cell(StoreTabTemplate_::NameBg, selectStoreTab));
  shelf.show("Head/StoreName", !changes);
  shelf.text("Head/StoreName", GetStoreTabTemplateData(selectStoreTab, StoreTabTemplate_::tabName));
  makeRoom(shelf, selectStoreTab != vipPage);  // the VIP page has its own header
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
  if (const StoreTab* own = ownTab(selectStoreTab)) {
    own->draw(grid);
  } else {
    clear(grid);
    for (const auto& [row, offer] : offersOf(selectStoreTab))
      drawOffer(GetPrefabsBase("MenuTap/" + std::string(cell(StoreTemplate_::prefebs, row)), grid), offer);
    grid.get<Grid>()->reposition();
  }
  drawHead(page.find("Shelf"));
}

// Draws the banners. If there are none, the shelf moves up.
void drawTop(Node shelf) {
  const Node banners = shelf.find("TopBanner");
  const bool hadSome = banners.shown();
  drawBanners(banners);
  if (banners.shown() == hadSome) return;
  constexpr float height = 152;
  const float up = hadSome ? height : -height;
  shelf.place(shelf.position() + Vec2{0, up});
  growList(shelf.find("Scroll"), 0, up);
}

void SetStoreReddot(Node) {
  int dots = 0;
  for (const int tab : tabs()) dots += dotOf(tab);
  setBadge(RedDot::store, dots);
}

void SetStoreItem(Node page) {
  const auto all = tabs();
  if (all.empty()) return;
  if (std::ranges::find(all, *selectStoreTab) == all.end()) selectStoreTab = all[0];
  drawTop(page.find("Shelf"));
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

const bool keepsUp = (onOffersEnd.add(redraw), true);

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
