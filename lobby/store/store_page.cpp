// The lobby's store page.
#include "store_page.h"

#include "core/game_data_lookups.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/scroll_view.h"
#include "engine/state.h"
#include "lobby/chests/box_contents.h"
#include "lobby/shell/badges.h"
#include "lobby/shell/busy.h"
#include "lobby/shell/lobby.h"
#include "net/answers.h"
#include "net/central_manager.h"
#include "offers.h"
#include "package_contents.h"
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

PerLogin<int> selectStoreTab{offersOfTheDay};
Window DiceStoreList{Until::page};  // the goods that the player is about to buy, or none

void SelectStoreTab(int tab);
void redraw();

// A label that says how long an offer still lasts. Then there are others.
struct Countdown : Component {
  void run(int64_t end, const char* textKey) {
    cancelTimers();
    repeat("countdown", 0, 1, [this, end, textKey] {
      const int64_t left = end - GameManager::GetDatetimeNow();
      if (left > 0) return node().text(formatText(GetString(textKey), formatSpan(left, "H:mm:ss")));
      cancelTimers();
      UIManager::instance->after("redraw the store", 0, redraw);
    });
  }
};

void buy(const Offer& offer) {
  if (*isBuying) return;
  *isBuying = offer.request;
  destroy(DiceStoreList);
  sendtotalpacket(offer.request, offer.index, offer.extra);
}

void showPrice(Node price, const Offer& offer) {
  const Node icon = price.find("Icon"), label = price.find("Label");
  if (offer.priceText.empty())
    return GameManager::SetSpriteAndNameForReactionReward(offer.price, {.Obj = icon, .ObjName = label});
  icon.hide();
  label.text(offer.priceText);
  label.place({0, label.position().y});
}

void draw(Node card, const Offer& offer) {
  GameManager::SetSpriteAndNameForReactionReward(
      offer.goods,
      {.Obj = card.find("Icon"), .Count = card.findOptional("Count"), .legnedBoard = card.findOptional("LegendaryBorder")});
  card.text("Name", offer.name);
  card.findOptional("Count").show(offer.goods.count > 1);
  card.text("Limit", offer.limit);
  if (offer.saleEnd > 0) card.find("Limit").add<Countdown>()->run(offer.saleEnd, "PB_TEXT_REMAINTIME");
  showPrice(card.find("Price"), offer);
  if (!offer.closed.empty()) {
    card.find("Price").hide();
    card.show("Cover");
    card.text("Cover/Label", offer.closed);
  }
  onClick(card, OnClickOneSaleInfo, offer);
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

// Tabs with nothing that can be bought here are left out.
std::vector<int> tabs() {
  std::vector<int> tabs;
  for (int tab = 1; tab < rows(Table::StoreTabTemplate); ++tab) {
    if (cell(StoreTabTemplate_::id, tab).empty()) continue;
    const StoreTab* own = ownTab(tab);
    if (own ? !own->sells || own->sells() : !offersOf(tab).empty()) tabs.push_back(tab);
  }
  return tabs;
}

// A tab comes to the middle of the strip, as far as it can.
void showTab(Node grid, int place) {
  const auto strip = grid.getAbove<ScrollView>();
  const float middle = grid.get<Grid>()->cell.x * (float(place) + 0.5f), half = grid.getAbove<Panel>()->size.x / 2;
  strip->springTo({-std::clamp(middle - half, 0.f, strip->room().x), 0});
}

void drawTabs(Node page) {
  const Node grid = page.find("Shelf/AllTap/TapGrid");
  clear(grid);
  const auto all = tabs();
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
      draw(GetPrefabsBase("MenuTap/" + std::string(cell(StoreTemplate_::prefebs, row)), grid), offer);
    grid.get<Grid>()->reposition();
  }
  const Node renewal = page.find("Shelf/RenewalTime");
  renewal.show(selectStoreTab == offersOfTheDay || selectStoreTab == limitedOffer);
  const int64_t now = GameManager::GetDatetimeNow();
  renewal.get<Countdown>()->run(now - now % dayMs + dayMs, "UI_Store_Renewal");
}

void SetStoreItem(Node page) {
  const auto all = tabs();
  if (all.empty()) return;
  if (std::ranges::find(all, *selectStoreTab) == all.end()) selectStoreTab = all[0];
  drawTabs(page);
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
  page.find("Shelf/RenewalTime").add<Countdown>();
}

void opened(Node page) {
  isBuying->reset();
  SetStoreItem(page);
  page.find("Shelf/Scroll").get<ScrollView>()->reset();
}

const StoreTabs daily{{.tab = offersOfTheDay, .dot = freeOffers}};
const LobbyPage self{UI_STATE::store, "MenuTap/Store", {.built = built, .opened = opened}};
const LobbyPage badge{UI_STATE::lobby, {.opened = SetStoreReddot}};
const RedDotSigns signs{{"DiceLobbyMenu/BtnStoreOff/Notice", RedDot::store}};
const GameManager::Records records{{wire::BT_::UpdateStore, UpdateStore}};

}  // namespace

void OnClickOneSaleInfo(const Offer& offer) {
  OnButtonClickSoundPlay();
  if (offer.product) return ShowPackageDetailpopUp(offer.product);
  if (!offer.closed.empty()) return SimpleMessageBox(offer.refusal, "", offer.refusalValue);
  if (offer.isFree()) return buy(offer);
  const goodsType type = offer.goods.type;
  openWindow(DiceStoreList, type == goodsType::box ? "MenuTap/DiceStoreBox" : "MenuTap/DiceStoreList");
  if (type == goodsType::box) {
    showBoxContents(DiceStoreList, offer.goods.which);
  } else {
    const Node icon = DiceStoreList.find("Icon");
    GameManager::SetSpriteAndNameForReactionReward(
        offer.goods,
        {.Obj = icon, .Count = DiceStoreList.find("Count"), .uiButton = type == goodsType::dice ? icon : Node{}});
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
