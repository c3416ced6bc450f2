// The lobby's store page.
#include "store_page.h"

#include "banners.h"
#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/platform.h"
#include "engine/scroll_view.h"
#include "engine/state.h"
#include "lobby/chests/box_contents.h"
#include "lobby/offers/videos.h"
#include "lobby/shell/badges.h"
#include "lobby/shell/busy.h"
#include "lobby/shell/countdown.h"
#include "lobby/shell/lobby.h"
#include "lobby/shell/shortage.h"
#include "net/answers.h"
#include "net/central_manager.h"
#include "net/network_manager.h"
#include "package_contents.h"
#include "product.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/windows.h"

using namespace GameDataManager;
using TextManager::GetString;

namespace ProcessButton {
namespace {

PerLogin<int> selectStoreTab{starterPacks};
Window DiceStoreList{Until::page};  // the goods that the player is about to buy, or none

void SelectStoreTab(int tab);
void redraw();

// What was on sale until now has gone, also from the window that asks whether to buy it.
void offersEnd() {
  destroy(DiceStoreList);
  redraw();
}

void buy(const Offer& offer) {
  if (*isBuying) return;
  *isBuying = offer.request;
  if (offer.price.type == goodsType::dia) Lastpricevalue = std::to_string(offer.price.count);
  destroy(DiceStoreList);
  sendtotalpacket(offer.request, offer.index, offer.extra);
}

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

// Who has bought all starter packs sees them no more.
bool sells(int tab) {
  if (const StoreTab* own = ownTab(tab)) return !own->sells || own->sells();
  const auto offers = offersOf(tab);
  const auto isOpen = [](const auto& offer) { return offer.second.closed.empty(); };
  return tab == starterPacks ? std::ranges::any_of(offers, isOpen) : !offers.empty();
}

// Tabs with nothing that can be bought here are left out.
std::vector<int> tabs() {
  std::vector<int> tabs;
  for (int tab = 1; tab < rows(Table::StoreTabTemplate); ++tab)
    if (!cell(StoreTabTemplate_::id, tab).empty() && sells(tab)) tabs.push_back(tab);
  return tabs;
}

// A tab comes to the middle of the strip, as far as it can.
void showTab(Node grid, int place) {
  const auto strip = grid.getAbove<ScrollView>();
  const float middle = grid.get<Grid>()->cell.x * (float(place) + 0.5f), half = grid.getAbove<Panel>()->size.x / 2;
  strip->springTo({-std::clamp(middle - half, 0.f, strip->room().x), 0});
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
  showTab(grid, int(std::ranges::find(all, *selectStoreTab) - all.begin()));
}

// Without a head the goods begin right below the tabs.
void makeRoom(Node shelf, bool forHead) {
  const Node head = shelf.find("Head");
  if (head.shown() == forHead) return;
  head.show(forHead);
  constexpr float height = 52;
  growList(shelf.find("Scroll"), forHead ? -height : height, 0);
}

// Above the goods: when they change and how to have others now, or the chances of boxes.
void drawHead(Node shelf) {
  const bool limited = selectStoreTab == limitedOffer, changes = limited || selectStoreTab == offersOfTheDay;
  const Node renewal = shelf.find("RenewalTime");
  renewal.show(changes);
  const int64_t now = GameManager::GetDatetimeNow();
  countDown(renewal, now - now % dayMs + dayMs, "UI_Store_Renewal", offersEnd);
  using enum playerinfo::ST_characterdata_int;
  const bool free = playerinfo::Data_int[limited ? VipBenefit_LimitStoreRefrash : VipBenefit_DailyStoreRefrash] > 0;
  shelf.show("Reset", changes && free);
  onClick(shelf.find("Reset"), sendtotalpacket, Totalpacket_type::InitStore, limited ? 0 : 1);
  drawVideoButton(shelf.find("Video"), limited ? VideoReward::limitedOffer : VideoReward::offersOfTheDay, changes && !free);
  shelf.show("ChestNotice", selectStoreTab == boxes);
  makeRoom(shelf, changes || selectStoreTab == boxes);
}

void SendProbabilityURL() {
  const std::string_view page = cell(wire::systemDataTemplateID_::Probabilityinformation, TextManager::languageIndex() + 1);
  platform::openWeb(page.starts_with("/") ? NetworkManager::serverOfRegion() + std::string(page) : std::string(page));
}

void drawOffers(Node page) {
  const std::string_view open = cell(StoreTabTemplate_::prefab, selectStoreTab);
  for (const Node grid : page.find("Shelf/Scroll/Pack").children()) {
    clear(grid);
    grid.show(grid.name() == open);
  }
  const Node grid = page.find("Shelf/Scroll/Pack/" + std::string(open));
  if (const StoreTab* own = ownTab(selectStoreTab)) {
    own->draw(grid);
  } else {
    for (const auto& [row, offer] : offersOf(selectStoreTab))
      drawOffer(GetPrefabsBase("MenuTap/" + std::string(cell(StoreTemplate_::prefebs, row)), grid), offer);
    grid.get<Grid>()->reposition();
  }
  drawHead(page.find("Shelf"));
}

void SetStoreItem(Node page) {
  const auto all = tabs();
  if (all.empty()) return;
  if (std::ranges::find(all, *selectStoreTab) == all.end()) selectStoreTab = all[0];
  drawBanners(page.find("Shelf/TopBanner"));
  drawTabs(page, all);
  drawOffers(page);
}

void SelectStoreTab(int tab) {
  OnButtonClickSoundPlay();
  selectStoreTab = tab;
  const Node page = lobbyPage(UI_STATE::store);
  SetStoreItem(page);
  page.find("Shelf/Scroll").get<ScrollView>()->reset();
}

void SetStoreReddot(Node) {
  int dots = 0;
  for (int tab = 1; tab < rows(Table::StoreTabTemplate); ++tab) dots += dotOf(tab);
  setBadge(RedDot::store, dots);
}

void redraw() {
  if (curUIState == UI_STATE::store) SetStoreItem(lobbyPage(UI_STATE::store));
}

void UpdateStore(const GameManager::Record&) {
  if (!lobby()) return;
  SetStoreReddot({});
  redraw();
}

void built(Node page) {
  for (const char* goods : {"Gold", "Dia"})
    onClick(lobbyProfile().find("Goods").find(goods).find("BtnPlus"), OnClickTopGoldAndDiaButton, diamondShop);
  stretchList(page.find("Shelf/Scroll"));
  onClick(page.find("Shelf/ChestNotice"), SendProbabilityURL);
}

// Next time the player begins with the first tab again.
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

void showPrice(Node price, const Offer& offer) {
  const Node icon = price.find("Icon"), label = price.find("Label");
  const bool isCheaper = offer.fullPrice > offer.price.count;
  if (const Node sale = price.findOptional("Sale")) {
    sale.show(isCheaper);
    sale.text("Full", Util::ToPrice(offer.fullPrice));
    if (isCheaper)
      sale.text("Discount", formatText("{0:N0}%↓", 100 - 100 * double(offer.price.count) / double(offer.fullPrice)));
  }
  if (offer.priceText.empty())
    return GameManager::SetSpriteAndNameForReactionReward(offer.price, {.Obj = icon, .ObjName = label});
  icon.hide();
  label.text(offer.priceText);
  label.place({0, label.position().y});
}

void drawOffer(Node card, const Offer& offer) {
  GameManager::SetSpriteAndNameForReactionReward(
      offer.goods,
      {.Obj = card.find("Icon"), .Count = card.findOptional("Count"), .legnedBoard = card.findOptional("LegendaryBorder")});
  if (!offer.picture.empty()) card.sprite("Icon", offer.picture);
  card.text("Name", offer.name);
  card.findOptional("Count").show(offer.goods.count > 1);
  card.text("Limit", offer.limit);
  if (offer.saleEnd > 0) countDown(card.find("Limit"), offer.saleEnd, "PB_TEXT_REMAINTIME", offersEnd);
  if (const Node contents = card.findOptional("Goods")) {
    const Product product{offer.product};
    listGoods(contents, product.goods(), 1);
    showWorth(card, product);
  }
  showPrice(card.find("Price"), offer);
  if (!offer.closed.empty()) {
    card.find("Price").hide();
    card.show("Cover");
    card.text("Cover/Label", offer.closed);
  }
  onClick(card, OnClickOneSaleInfo, offer);
}

void OnClickOneSaleInfo(const Offer& offer) {
  OnButtonClickSoundPlay();
  if (offer.product) return ShowPackageDetailpopUp(offer.product);
  if (!offer.closed.empty()) return SimpleMessageBox(offer.refusal, "", offer.refusalValue);
  if (offer.isFree()) return buy(offer);
  const goodsType type = offer.goods.type;
  openWindow(DiceStoreList, type == goodsType::box ? "MenuTap/DiceStoreBox" : "MenuTap/DiceStoreList", [offer] {
    if (offer.saleEnd > GameManager::GetDatetimeNow()) SimpleMessageBox("PB_TEXT_SALEUNTIL");
  });
  if (type == goodsType::box) {
    SoundManager::PlaySoundStartPoint(SoundType::SE_BoxDrop, 0.3f);
    showBoxContents(DiceStoreList, offer.goods);
  } else {
    const Node icon = DiceStoreList.find("Icon");
    GameManager::SetSpriteAndNameForReactionReward(
        offer.goods,
        {.Obj = icon, .Count = DiceStoreList.find("Count"), .uiButton = type == goodsType::dice ? icon : Node{}});
    if (!offer.picture.empty()) icon.sprite(offer.picture);
    DiceStoreList.text("Name", offer.name);
    DiceStoreList.show("Count", offer.goods.count > 1);
    DiceStoreList.text("Info", offer.info);
  }
  showPrice(DiceStoreList.find("Buy"), offer);
  onClick(DiceStoreList.find("Buy"), buy, offer);
}

void OnClickTopGoldAndDiaButton(int storeTabIndex) {
  if (curUIState == UI_STATE::store) return SelectStoreTab(storeTabIndex);
  selectStoreTab = storeTabIndex;
  ChangeUI(UI_STATE::store);
}

}  // namespace ProcessButton
