#include "event_page.h"

#include "boss_hunt.h"
#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/date.h"
#include "engine/grid.h"
#include "engine/tree.h"
#include "event_quests.h"
#include "lobby/shell/badges.h"
#include "lobby/shell/lobby.h"
#include "net/server_clock.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "wire/requests.h"

using namespace GameDataManager;
using TextManager::GetString;

namespace ProcessButton {
namespace {

struct Banner {
  std::string picture, title, description;
  EventPeriod period;
  bool hasReward = false;  // a reward waits to be claimed
  Action tap;
};

Node add(Node list, const Banner& banner) {
  const Node item = GetPrefabsBase("MenuTap/SpecialEvent_Item", list);
  for (const char* place : {"Texture", "Cover/Texture"}) showPicture(item.find(place), banner.picture);
  item.text("TxtBanner", banner.title);
  item.text("Description", banner.description);
  item.text("Period", banner.period.text());
  for (const char* sign : {"Claim", "RedDot"}) item.show(sign, banner.hasReward);
  onClick(item, banner.tap);
  return item;
}

// column: the tunable's column with the event's title. The next column names its picture.
void addEvent(Node list, EventKind kind, int column, const char* description) {
  const auto tunable = [](int which) { return std::string(cell(systemDataTemplateID_::adminevent, which)); };
  const EventPeriod period = periodOf(kind);
  if (!period.isRunning()) return;
  const Node item = add(list, {.picture = tunable(column + 1),
                               .title = GetString(tunable(column)),
                               .description = GetString(description),
                               .period = period,
                               .hasReward = claimable(eventQuests(kind)) > 0,
                               .tap = [kind] { sendtotalpacket(Totalpacket_type::OpenEventQuest, kind); }});
  item.rename(kind == EventKind::special ? "Special" : "Monthly");
}

void addRanking(Node list, const RankingQuests& ranking) {
  using Event = EventRankingTemplate_;
  const int event = ranking.event;
  if (event < 1 || cell(Event::id, event).empty() || cell(Event::isGroup, event) == "1") return;
  EventPeriod shown = periodOfRanking(event);
  const EventPeriod period = shown;
  shown.end = readDate(cell(Event::RewardDay, event)).value_or(0);
  if (!shown.isRunning()) return;
  const bool isOver = GameManager::GetDatetimeNow() >= midnightAfter(period.end);
  const Action tap = [=] {
    sendtotalpacket(Totalpacket_type::GetEventRankinList,
                    std::to_string(event) + "_" + formatDate(period.start, "yyyy-MM-dd"));
  };
  const Node item = add(list, {.picture = std::string(cell(Event::banner, event)),
                               .title = GetRankingEventTemplateData(event, Event::Title),
                               .description = GetString(cell(Event::Dsec, event)),
                               .period = period,
                               .hasReward = !isOver && claimable(ranking.quests) > 0,
                               .tap = isOver ? Action([] {}) : tap});
  item.show("Cover", isOver);
  onClick(item.find("Cover/BtnResult"), tap);
}

// Runs every second. Redraws the events if the account or the date has changed.
void updateEvents() {
  if (!lobbyPage(UI_STATE::Event)) return;
  using Text = playerinfo::ST_characterdata_string;
  static PerLogin<std::string> lastState;
  std::string state = *eventPeriods + std::to_string(GameManager::GetDatetimeNow() / dayMs);
  for (const Text list : {Text::SpecialEvent, Text::MonthlyEvent, Text::RankingEvent})
    state += "|" + playerinfo::Data_string[list];
  if (std::exchange(*lastState, state) != state) {
    SetEventInfo();
    redrawEventQuests();
  }
  if (const int count = claimableEventQuests(); count != badge(RedDot::event)) setBadge(RedDot::event, count);
}

void built(Node page) {
  onClick(page.find("TopMenu/OpenEventTap/Disable"), SetEventInfoTab, "0");
  onClick(page.find("TopMenu/BattleEventTap/Disable"), SetEventInfoTab, "1");
  for (const char* list : {"Bottom/OpenEvent/Scroll", "Bottom/BattleEvent/Scroll"}) stretchList(page.find(list));
  updateEvents();
  lobby()->repeat("events", 1, 1, updateEvents);
}

void opened(Node) {
  sendtotalpacket(Totalpacket_type::getBossEventInfo);
  SetEventInfo();
}

const LobbyPage self{UI_STATE::Event, "MenuTap/SpecialEvent", {.built = built, .opened = opened}};

}  // namespace

void SetEventInfo() {
  const Node page = lobbyPage(UI_STATE::Event);
  if (!page) return;
  const Node list = page.find("Bottom/OpenEvent/Scroll/Grid");
  clear(list);
  addEvent(list, EventKind::monthly, 1, "EVENT_MONTHLY_DESC");
  addEvent(list, EventKind::special, 3, "EVENT_SPECIAL_DESC");
  auto rankings = rankingQuests();
  std::ranges::stable_sort(rankings, {}, &RankingQuests::event);
  const auto duplicates = std::ranges::unique(rankings, {}, &RankingQuests::event);
  rankings.erase(duplicates.begin(), duplicates.end());
  for (const RankingQuests& ranking : rankings)
    guarded("the banner of event", std::to_string(ranking.event), [&] { addRanking(list, ranking); });
  list.get<Grid>()->reposition();
  page.show("Bottom/OpenEvent/Empty", list.childCount() == 0);
  showBossEntry();
}

void SetEventInfoTab(std::string stdType) {
  const Node page = lobbyPage(UI_STATE::Event);
  if (stdType != "0" && stdType != "1") return;
  const bool boss = stdType == "1";
  page.show("Bottom/OpenEvent", !boss);
  page.show("Bottom/BattleEvent", boss);
  page.show("TopMenu/OpenEventTap/Disable", boss);
  page.show("TopMenu/BattleEventTap/Disable", !boss);
}

}  // namespace ProcessButton
