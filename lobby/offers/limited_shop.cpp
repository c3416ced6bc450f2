// The limited shop. Each of its products can be bought only a few times a day, a week or a month.
#include "core/game_data.h"
#include "core/text_manager.h"
#include "engine/date.h"
#include "engine/grid.h"
#include "lobby/shell/countdown.h"
#include "lobby/shell/lobby_buttons.h"
#include "lobby/store/package_contents.h"
#include "lobby/store/product.h"
#include "net/answers.h"
#include "net/reactions.h"
#include "net/server_clock.h"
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

using enum DailyStoreTemplate_;

Window RuradOrozStorePopUp{Lasts::page};

std::vector<int> rowsOnSale() {
  const int64_t now = GameManager::GetDatetimeNow();
  std::vector<int> onSale;
  for (const int row : filledRows(Index))
    if (readDate(cell(StartDate, row)).value_or(now + 1) <= now && now < readDate(cell(EndDate, row)).value_or(0) &&
        Product{number(BillingID, row)}.isSold())
      onSale.push_back(row);
  return onSale;
}

enum Period { daily = 1, weekly, monthly };

int64_t renewalTime(int period) {
  const int64_t now = GameManager::GetDatetimeNow(), midnight = midnightAfter(now);
  const DateParts date = dateParts(now);
  if (period == weekly) return midnight + (7 - date.weekday) % 7 * dayMs;
  if (period == monthly) return dateFrom({.year = date.year, .month = date.month + 1});
  return midnight;
}

void tap(const Product& product) {
  if (!product.isFree()) return ShowPackageDetailpopUp(product.row);
  if (product.soldOut()) return SimpleMessageBox("SVR_TEXT_ALREADYREWARD");
  sendtotalpacket(Totalpacket_type::buyRuradOrozStore, product.row);
}

void addProduct(Node grid, int row) {
  const Product product{number(BillingID, row)};
  const Node item = GetPrefabsBase("Package/StoreDavaravoItem_Item", grid);
  item.text("ProductName", product.name());
  const Node picture = item.find("Product"), more = picture.find("More");
  const auto goods = product.goods();
  GameManager::SetSpriteAndNameForReactionReward(goods.at(0), {.Count = picture.find("Count")});
  picture.sprite("IconProduct", cell(Icon, row));
  more.show(goods.size() > 1);
  if (more.shown()) GameManager::SetSpriteAndNameForReactionReward(goods[1], {.Obj = more, .Count = more.find("Count")});
  item.text("Litmitbase/Limit", product.limit());
  item.text("Price", product.soldOut() ? "" : product.price());
  item.show("Cover", product.soldOut());
  item.text("Cover/Label", GetString(product.isFree() ? "PB_TEXT_ALREADYGET" : "PB_TEXT_ENDBUY"));
  item.show("fx", cell(ShowEffect, row) == "1");
  onClick(item, tap, product);
}

void UpdateRuradOrozStorePopUp();

// Redraws the shop and sends a small request, because the server adds the new stock to its next answer.
void restock() {
  UpdateRuradOrozStorePopUp();
  sendInBackground(PACKETTYPE::PT_ReddotWorldCheck, "");
}

// Returns the height of the group.
float addGroup(Node list, int period, const std::vector<int>& products, float top) {
  constexpr std::array titles{"PB_TEXT_DAILYSTORE_DAILY", "PB_TEXT_DAILYSTORE_WEEKLY", "PB_TEXT_DAILYSTORE_MONTHLY"};
  constexpr float head = 64, gap = 14;
  const Node group = GetPrefabsBase("Package/StoreDavaravo_Item", list), grid = group.find("Grid");
  group.place({0, -top});
  const bool renews = period >= daily && period <= monthly;  // other groups have no title, either
  group.show("RenewalTime", renews);
  if (renews) {
    group.text("ProductText", GetString(titles[size_t(period - daily)]));
    countDown(group.find("RenewalTime"), renewalTime(period), "", restock, "H:mm:ss");
  }
  for (const int row : products) addProduct(grid, row);
  const auto cells = grid.get<Grid>();
  cells->reposition();
  return head + cells->cell.y * float((int(products.size()) + cells->perLine - 1) / cells->perLine) + gap;
}

void UpdateRuradOrozStorePopUp() {
  if (!RuradOrozStorePopUp) return;
  std::vector<std::pair<int, std::vector<int>>> groups;  // in the order of the table
  for (const int row : rowsOnSale()) {
    const int period = number(Type, row);
    auto group = std::ranges::find(groups, period, &std::pair<int, std::vector<int>>::first);
    if (group == groups.end()) group = groups.insert(group, {period, {}});
    group->second.push_back(row);
  }
  const Node list = RuradOrozStorePopUp.find("ScrollView/Grid");
  clear(list);
  float top = 0;
  for (const auto& [period, products] : groups) top += addGroup(list, period, products, top);
}

void ShowRuradOrozStorePopUp() {
  openWindow(RuradOrozStorePopUp, "Package/StoreDavaravo", [] { sendpacket(PACKETTYPE::PT_ReddotWorldCheck); });
  UpdateRuradOrozStorePopUp();
}

const GameManager::Reactions reactions{
    {wire::ReactionType::RuradOrozStore, [](const auto&) { UpdateRuradOrozStorePopUp(); }}};
const GameManager::Records records{{wire::BT_::UpdateStore, [](const auto&) { UpdateRuradOrozStorePopUp(); }}};

std::vector<LobbyButton> lobbyButtons() {
  const auto isGift = [](int row) {
    const Product product{number(BillingID, row)};
    return product.isFree() && !product.soldOut();
  };
  const auto onSale = rowsOnSale();
  if (onSale.empty()) return {};
  return {{.name = "StoreDavaravo",
           .icon = "icon_store",
           .text = GetString("STORETAB_NAME2"),
           .tap = ShowRuradOrozStorePopUp,
           .dot = std::ranges::any_of(onSale, isGift)}};
}
const LobbyButtons buttons{{LobbyEdge::left, 35, lobbyButtons}};

}  // namespace
}  // namespace ProcessButton
