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
  bool waits = false;  // a reward waits to be claimed
  Action tap;
};

Node add(Node list, const Banner& banner) {
  const Node item = GetPrefabsBase("MenuTap/SpecialEvent_Item", list);
  for (const char* place : {"Texture", "Cover/Texture"}) showPicture(item.find(place), banner.picture);
  item.text("TxtBanner", banner.title);
  item.text("Description", banner.description);
  item.text("Period", banner.period.text());
  for (const char* sign : {"Claim", "RedDot"}) item.show(sign, banner.waits);
  onClick(item, banner.tap);
  return item;
}

// value: the tunable's column with the event's title. The next column names its picture.
void addEvent(Node list, EventKind kind, int value, const char* description) {
  const auto tunable = [](int which) { return std::string(cell(systemDataTemplateID_::adminevent, which)); };
  const EventPeriod period = periodOf(kind);
  if (!period.runs()) return;
  const Node item = add(list, {.picture = tunable(value + 1),
                               .title = GetString(tunable(value)),
                               .description = GetString(description),
                               .period = period,
                               .waits = claimable(eventQuests(kind)) > 0,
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
  if (!shown.runs()) return;
  const bool over = GameManager::GetDatetimeNow() >= midnightAfter(period.end);
  const Action tap = [=] {
    sendtotalpacket(Totalpacket_type::GetEventRankinList,
                    std::to_string(event) + "_" + formatDate(period.start, "yyyy-MM-dd"));
  };
  const Node item = add(list, {.picture = std::string(cell(Event::banner, event)),
                               .title = GetRankingEventTemplateData(event, Event::Title),
                               .description = GetString(cell(Event::Dsec, event)),
                               .period = period,
                               .waits = !over && claimable(ranking.quests) > 0,
                               .tap = over ? Action([] {}) : tap});
  item.show("Cover", over);
  onClick(item.find("Cover/BtnResult"), tap);
}

// Runs every second. Redraws the events if the account or the date has changed.
void follow() {
  if (!lobbyPage(UI_STATE::Event)) return;
  using Text = playerinfo::ST_characterdata_string;
  static PerLogin<std::string> seen;
  std::string now = *eventPeriods + std::to_string(GameManager::GetDatetimeNow() / dayMs);
  for (const Text list : {Text::SpecialEvent, Text::MonthlyEvent, Text::RankingEvent})
    now += "|" + playerinfo::Data_string[list];
  if (std::exchange(*seen, now) != now) {
    SetEventInfo();
    refillEventQuests();
  }
  if (const int count = claimableEventQuests(); count != badge(RedDot::event)) setBadge(RedDot::event, count);
}

void built(Node page) {
  onClick(page.find("TopMenu/OpenEventTap/Disable"), SetEventInfoTab, "0");
  onClick(page.find("TopMenu/BattleEventTap/Disable"), SetEventInfoTab, "1");
  for (const char* list : {"Bottom/OpenEvent/Scroll", "Bottom/BattleEvent/Scroll"}) stretchList(page.find(list));
  follow();
  lobby()->repeat("events", 1, 1, follow);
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
  const auto again = std::ranges::unique(rankings, {}, &RankingQuests::event);
  rankings.erase(again.begin(), again.end());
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
