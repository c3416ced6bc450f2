#include "bag.h"

#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/scroll_view.h"
#include "engine/state.h"
#include "lobby/shell/badges.h"
#include "lobby/shell/lobby_buttons.h"
#include "net/answers.h"
#include "net/handlers/inventory.h"
#include "net/reactions.h"
#include "select_one.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/windows.h"

using namespace GameDataManager;
using G = GoodsInfoTemplate_;
using TextManager::GetString;

namespace ProcessButton {
namespace {

Window InventoryObj{Lasts::page};

enum Tab { all, boxes, other };
struct State {
  int tab = all;
  bool isReversed = false;
  std::vector<int> items;  // the listed items, as rows of the goods
  int selected = 0;        // 0: none
};
PerLogin<State> s;

PerLogin<std::set<int>> newItems;  // items that the player got and hasn't selected or used since
void updateBadge() { setBadge(RedDot::inventory, int(newItems->size())); }
void markNew(int item) {
  newItems->insert(item);
  updateBadge();
}
void markSeen(int item) {
  newItems->erase(item);
  updateBadge();
}
const GameManager::Gains gains{{GameManager::Gain::goods, markNew}, {GameManager::Gain::usedGoods, markSeen}};

int intCell(G column, int item) { return readInt(cell(column, item)).value_or(0); }
int64_t owned(int item) { return playerinfo::GetUserGoodsInfo(item); }

// Returns how often an item can be used. Pieces must be collected: one use takes several of them.
int64_t possibleUses(int item) {
  constexpr int pieces = 4;
  if (intCell(G::type, item) != pieces) return owned(item);
  const int needed = intCell(G::value, item);
  return needed > 0 ? owned(item) / needed : 0;
}

std::vector<int> itemsOf(int tab) {
  std::vector<int> items;
  for (int row = 1; row < rows(Table::GoodsInfoTemplate); ++row) {
    const int kind = intCell(G::inventype, row);
    if (kind > 0 && (tab == all || kind == tab) && owned(row) > 0) items.push_back(row);
  }
  std::ranges::stable_sort(items, {}, [](int row) { return intCell(G::sortOrder, row); });
  if (s->isReversed) std::ranges::reverse(items);
  return items;
}

void use(int item, int64_t times) {
  constexpr int choice = 1;
  if (times < 1) return SimpleMessageBox("SVR_TEXT_LACKMETARIAL");
  if (intCell(G::type, item) == choice) return ShowSelectItem(item);
  sendpackettext(PACKETTYPE::PT_UseInventoryItem, formatText("{0},{1}", item, times));
}

void showIcon(Node picture, int item) {
  GameManager::SetSpriteAndNameForReactionReward({goodsType(item), 1}, {.Obj = picture});
}

void drawSelected() {
  const int item = s->selected;
  const Node panel = InventoryObj.find("Chosen");
  panel.show(item != 0);
  if (item == 0) return;
  showIcon(panel.find("Icon"), item);
  panel.text("Count", Util::ToPrice(owned(item)));
  panel.text("ItemName", GetGoodsInfoTemplateData(item, G::name));
  panel.text("Desc", GetGoodsInfoTemplateData(item, G::descKey));
  const int useType = intCell(G::useType, item);  // 1: one by one, 2: also all at once
  const bool canUseAll = useType == 2;
  const int64_t maxUses = std::min<int64_t>(possibleUses(item), 1000);  // for "use all"
  const Node useButton = panel.find("BtnUse"), useAllButton = panel.find("BtnUseAll");
  useButton.show(useType > 0);
  useButton.place({canUseAll ? -useAllButton.position().x : 0, useButton.position().y});
  useAllButton.show(canUseAll);
  useAllButton.text("Label", formatText("{0} ({1})", GetString("UI_Inventory_UseAll"), maxUses));
  onClick(useButton, [item] { use(item, std::min<int64_t>(possibleUses(item), 1)); });
  onClick(useAllButton, use, item, maxUses);
}

void selectItem(int item);

void addRows(Node grid) {
  for (const int item : itemsOf(s->tab)) {
    if (std::ranges::count(s->items, item)) continue;
    GetPrefabsBase("DiceInventory/DiceInventroy_Item", grid).rename("DiceInventroy_Item" + std::to_string(s->items.size()));
    s->items.push_back(item);
  }
  grid.get<Grid>()->reposition();
}

// Redraws the list. Items that were used up keep their place until the list is rebuilt. New ones are added at the end.
void draw() {
  if (!InventoryObj) return;
  const Node grid = InventoryObj.find("ScrollView/Grid");
  addRows(grid);
  InventoryObj.show("Empty", s->items.empty());
  for (size_t i = 0; i < s->items.size(); ++i) {
    const int item = s->items[i];
    const Node row = grid.child(int(i));
    showIcon(row.find("Icon"), item);
    row.text("Count", Util::ToPrice(owned(item)));
    row.text("Name", GetGoodsInfoTemplateData(item, G::name));
    row.show("New", newItems->contains(item));
    row.show("Selected", item == s->selected);
    onClick(row, selectItem, item);
  }
  drawSelected();
}

void selectItem(int item) {
  s->selected = item;
  markSeen(item);
  draw();
}

void rebuildList() {
  s->selected = 0;
  s->items.clear();
  clear(InventoryObj.find("ScrollView/Grid"));
  InventoryObj.show("Inventroy/UpDown/ArrowDown", !s->isReversed);
  InventoryObj.show("Inventroy/UpDown/ArrowUp", s->isReversed);
  draw();
  InventoryObj.find("ScrollView").get<ScrollView>()->reset();
}

void SelectInvenTab(int tab) {
  s->tab = tab;
  s->isReversed = false;
  for (int i = all; i <= other; ++i) {
    const Node button = InventoryObj.find("Tab").child(i);
    button.show("TabOn", i == tab);
    button.show("TabOff", i != tab);
  }
  rebuildList();
}

void reverseOrder() {
  s->isReversed = !s->isReversed;
  rebuildList();
}

// Shows what the used item has brought: it hops out of the item's icon.
void UseInventory(const std::vector<std::string_view>& values) {
  const auto won = wire::readGoods(values[0]);
  const auto selected = std::ranges::find(s->items, s->selected);
  if (!InventoryObj || won.empty() || selected == s->items.end()) return;
  const Node icon = InventoryObj.find("ScrollView/Grid").child(int(selected - s->items.begin())).find("Icon");
  const Node effect = GetExplosionEffectBase("ItemGetFx", InventoryObj);
  effect.placeWorld(icon.world());
  GameManager::SetSpriteAndNameForReactionReward(won[0], {.Obj = effect.find("present")});
  effect.text("present/Label", "+" + Util::ToPrice(won[0].count));
  destroy(effect, 1);
}

const GameManager::Reactions reactions{{wire::ReactionType::UseInventory, UseInventory}};
const GameManager::Records records{{wire::BT_::updateuserinfo, [](const GameManager::Record&) { draw(); }}};

std::vector<LobbyButton> menuEntry() {
  return {{.name = "BtnInventory",
           .icon = "IconPackage",
           .text = GetString("UI_Lobby_Bag"),
           .tap = [] { OpenInventory(); },
           .dot = badge(RedDot::inventory)}};
}
const LobbyButtons menu{{LobbyEdge::menu, 50, menuEntry}};

}  // namespace

void OpenInventory(int item) {
  if (InventoryObj) return;
  openWindow(InventoryObj, "DiceInventory/DiceInventroy");
  for (int tab = all; tab <= other; ++tab) onClick(InventoryObj.find("Tab").child(tab).find("TabOff"), SelectInvenTab, tab);
  onClick(InventoryObj.find("Inventroy/UpDown"), reverseOrder);
  SelectInvenTab(all);
  if (item) selectItem(item);
}

}  // namespace ProcessButton
