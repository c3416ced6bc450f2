// Gifts for the player's purchases. One list counts today's purchases, the other one all of them.
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/scroll_view.h"
#include "engine/state.h"
#include "lobby/shell/countdown.h"
#include "lobby/shell/lobby_buttons.h"
#include "net/answers.h"
#include "net/server_clock.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/rewards.h"
#include "ui/screens.h"
#include "ui/windows.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int, playerinfo::ST_characterdata_string;
using TextManager::GetString;

namespace ProcessButton {
namespace {

// Both tables have the same columns.
using Column = DailyCharge_;
struct List {
  Table table;
  ST_characterdata_int points;
  ST_characterdata_string claimed;
  Totalpacket_type claim;
  const char *tab, *freeTitle, *explanation;
};
constexpr std::array lists{
    List{Table::DailyCharge, ST_characterdata_int::dailyChargePoint, ST_characterdata_string::dailycharge,
         Totalpacket_type::getDailyChargeReward, "Day", "PB_TEXT_DAILYCHARGEFREE", "UI_DiceDailyCharge_Text4"},
    List{Table::ContinueCharge, ST_characterdata_int::ContinueChargePoint, ST_characterdata_string::Continuecharge,
         Totalpacket_type::getContinueChargeReward, "Continuity", "PB_TEXT_COUNTINUECHARGEFREE",
         "UI_DiceDailyCharge_Text4_1"}};
enum Tab { today, allTime };

Window DailyChargeobj{Lasts::page};
PerLogin<int> openTab;
PerLogin<std::array<std::string, lists.size()>> types{{"0", "1"}};  // types of the rows that the server offers now

struct Gift {
  const List& list;
  int row;
  std::string_view at(Column column) const { return cell({list.table, int(column)}, row); }
  int64_t points() const { return playerinfo::Data_int[list.points]; }
  int needed() const { return readInt(at(Column::needbilling)).value_or(0); }
  bool claimed() const {
    return Util::getdataparse(playerinfo::Data_string[list.claimed], readInt(at(Column::todayindex)).value_or(0), '#') ==
           "1";
  }
  bool claimable() const { return !claimed() && points() >= needed(); }
};

std::vector<Gift> giftsOf(int tab) {
  const List& list = lists.at(size_t(tab));
  std::vector<Gift> gifts;
  for (int row = 1; row < rows(list.table); ++row)
    if (const Gift gift{list, row}; !gift.at(Column::index).empty() && gift.at(Column::type) == types->at(size_t(tab)))
      gifts.push_back(gift);
  return gifts;
}

int claimableCount(int tab) { return int(std::ranges::count_if(giftsOf(tab), &Gift::claimable)); }

void addRewards(Node grid, const Gift& gift) {
  for (int reward = 0; reward < 10; ++reward) {
    const auto type = split(gift.at(Column::rewardtype1 + 2 * reward), '#');  // "6#1": type 6, which shines
    if (type[0].empty()) continue;
    const Node item = GetPrefabsBase("DiceDailyCharge/DiceDailyChargeItem_Item", grid);
    const Goods goods(goodsType(parseInt(type[0])), parseLong(gift.at(Column::rewardvalue1 + 2 * reward)));
    GameManager::SetSpriteAndNameForReactionReward(
        goods, {.Obj = item.find("ItemIcon"), .Amount = item.find("needlevel"), .uiButton = item});
    item.show("fx", type.back() == "1" && type.size() > 1);
  }
  grid.get<Grid>()->reposition();
}

void drawGift(Node item, const Gift& gift) {
  const Node button = item.find("Button");
  const int needed = gift.needed();
  item.color("BackBase", openTab == today ? Color{0, 126, 236} : Color{32, 150, 131});
  item.text("title", needed > 0 ? formatText(GetString(gift.at(Column::titlekey)), needed) : GetString(gift.list.freeTitle));
  item.fill("Gauge", needed > 0 ? float(gift.points()) / float(needed) : 1);
  item.text("Gauge/Gage", needed > 0 ? formatText("{0} / {1}", gift.points(), needed) : GetString("PB_TEXT_FREE"));
  item.show("Ready", gift.claimable());
  item.show("Cover", gift.claimed());
  onClick(item.find("Cover"), SimpleMessageBox, "SVR_TEXT_ALREADYREWARD");
  button.show(!gift.claimed());
  button.sprite(gift.claimable() ? "button_green" : "button_yellow");
  button.text("Label", GetString(gift.claimable() ? "PB_TEXT_GET" : "PB_TEXT_GETCHARGE"));
  button.show("RedDot", gift.claimable());
  if (gift.claimable()) onClick(button, sendtotalpacket, gift.list.claim, gift.at(Column::index));
  else onClick(button, ChangeUI, UI_STATE::store);
  addRewards(item.find("Grid"), gift);
}

void draw();

void selectTab(int tab) {
  openTab = tab;
  draw();
  DailyChargeobj.find("NormalScroll").get<ScrollView>()->reset();
}

void draw() {
  for (const int tab : {today, allTime}) {
    const Node button = DailyChargeobj.find(lists.at(size_t(tab)).tab);
    button.show(!giftsOf(tab).empty());
    button.show("Off", tab != openTab);
    button.show("RedOn", claimableCount(tab) > 0);
    onClick(button, selectTab, tab);
  }
  const List& open = lists.at(size_t(*openTab));
  DailyChargeobj.text("Label", GetString(open.explanation));
  DailyChargeobj.text("CurrentCharge", formatText(GetString("UI_Charge_Points"), playerinfo::Data_int[open.points]));
  const bool hasMore = !giftsOf(allTime).empty();  // besides the free gift
  for (const char* part : {"Label", "Crest", "CurrentCharge"}) DailyChargeobj.show(part, hasMore);
  DailyChargeobj.show("remaintime", openTab == today);
  const Node grid = DailyChargeobj.find("NormalScroll/Grid");
  clear(grid);
  for (const Gift& gift : giftsOf(openTab)) drawGift(GetPrefabsBase("DiceDailyCharge/DiceDailyCharge_item", grid), gift);
  grid.get<Grid>()->reposition();
}

// Scrolls past today's claimed gifts.
void scrollToNextGift() {
  if (openTab != today) return;
  const auto gifts = giftsOf(today);
  const auto next = std::ranges::find_if_not(gifts, &Gift::claimed);
  const auto view = DailyChargeobj.find("NormalScroll").get<ScrollView>();
  const float height = DailyChargeobj.find("NormalScroll/Grid").get<Grid>()->cell.y * float(next - gifts.begin());
  if (height > 0) view->springTo({0, std::min(height, view->scrollRange().y)}, 7);
}

void getChargeInfo() { sendtotalpacket(Totalpacket_type::getChargeInfo); }

void ShowDailyChargePopUp(const GameManager::Record& record) {
  openTab = record.key == "0" ? today : allTime;
  *types = {record.extra.empty() ? "0" : record.extra, record.data.empty() ? "1" : record.data};
  if (!DailyChargeobj) openWindow(DailyChargeobj, "DiceDailyCharge/DiceDailyCharge", {}, {"Close"});
  countDown(DailyChargeobj.find("remaintime/Label"), midnightAfter(GameManager::GetDatetimeNow()),
            "UI_DiceDailyCharge_Text7", getChargeInfo);
  draw();
  DailyChargeobj.get<Component>()->after("next gift", 1, scrollToNextGift);
}
const GameManager::Records records{{wire::BT_::updatechargepopup, ShowDailyChargePopUp}};

std::vector<LobbyButton> lobbyButtons() {
  return {{.name = "DailyCahrge",
           .icon = "IconMissionPack",
           .text = GetString("UI_Guild_Gifts"),
           .tap = getChargeInfo,
           .dot = claimableCount(today) + claimableCount(allTime)}};
}
const LobbyButtons buttons{{LobbyEdge::left, 20, lobbyButtons}};

}  // namespace
}  // namespace ProcessButton
