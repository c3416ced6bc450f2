// The quests of events: one for each day of the week and of the month, and those of ranking events.
#include "engine/format.h"
#include "server/events.h"
#include "server/goods.h"
#include "server/quests.h"
#include "server/ranking_events.h"

namespace server {
namespace {

using std::to_string;

constexpr QuestTable quests{"EventQuestTemplate", "questtype", "questvalue"};
enum Event { special = 2, monthly, ranking };  // as requests, records and the table number them

std::string newList(const Content& content, Event event, int64_t group = 0) {
  std::string list;
  for (int row = 1; row <= content.rows(quests.name); ++row)
    if (content.number(quests.name, row, "eventtype") == event &&
        content.number(quests.name, row, "LinkRankingIndex") == group)
      addItem(list, '#', ListedQuest{.row = row}.text());
  return list;
}

// Whether this is the player's first day in it.
bool entered(Account& account, const std::string& event, const Period& period) {
  const std::string start = to_string(period.start);
  return std::exchange(account.notes["event " + event], start) != start;
}

// Those of ranking events stand in one text: "1_0*36*2#0*37*0&2_".
struct RankingQuests {
  int event;
  std::string list;
};
std::vector<RankingQuests> rankingQuests(const Account& account) {
  std::vector<RankingQuests> all;
  for (const auto entry : split(account[Text::RankingEvent], '&'))
    if (const size_t end = entry.find('_'); end != entry.npos)
      all.push_back({parseInt(entry.substr(0, end)), std::string(entry.substr(end + 1))});
  return all;
}
void store(Account& account, const std::vector<RankingQuests>& all) {
  account[Text::RankingEvent] =
      join(all, '&', [](const RankingQuests& one) { return to_string(one.event) + "_" + one.list; });
}

void enterRankings(Request& request) {
  const Content& content = request.world.content;
  auto all = rankingQuests(request.account);
  for (const RankingEvent& event : rankingEvents(content, request.now)) {
    if (!entered(request.account, to_string(event.row), event.period)) continue;
    std::erase_if(all, [&](const RankingQuests& one) { return one.event == event.row; });
    all.push_back({event.row, newList(content, ranking, content.number("EventRankingTemplate", event.row, "QuestGroup"))});
  }
  std::ranges::sort(all, {}, &RankingQuests::event);
  store(request.account, all);
}

void show(Request& request, Event event, const std::string& quest, const std::string& place) {
  request.show(BT_::UpdateEventQuest, to_string(event), quest, place);
}

void newDay(Request& request) {
  Account& account = request.account;
  const Content& content = request.world.content;
  if (entered(account, "week", periodOf(Every::week, request.now))) account[Text::SpecialEvent] = newList(content, special);
  if (entered(account, "month", periodOf(Every::month, request.now))) {
    account[Text::MonthlyEvent] = newList(content, monthly);
    account[Number::MonthAttendance] = 0;
  }
  ++account[Number::MonthAttendance];
  enterRankings(request);
  countEvents(request, {Quest::LoginConnect, 1});
  show(request, special, "0", "");
  show(request, monthly, to_string(account[Number::MonthAttendance] - 1), "");
}

void OpenEventQuest(Request& request) {
  show(request, Event(request.number(0, special, ranking)), "-1", std::string(request.text(1)));
}

void EventQuestReward(Request& request) {
  Account& account = request.account;
  const Content& content = request.world.content;
  const size_t place = size_t(request.number(0, 0, 99));
  const auto event = Event(request.number(1, special, ranking));
  auto rankings = rankingQuests(account);
  std::string* list = &account[event == special ? Text::SpecialEvent : Text::MonthlyEvent];
  if (event == ranking) {
    RankingQuests& one = rankings.at(size_t(request.number(2, 0, 99)));
    if (request.now > rankingEvent(content, one.event, request.now).period.end + dayMs) refuse("SVR_TEXT_EVENTOVER");
    list = &one.list;
  }
  ListedQuest quest = ListedQuest::read(item(*list, place));
  if (quest.taken != "0") refuse("SVR_TEXT_ALREADYREWARD");
  if (quest.progress < content.number(quests.name, quest.row, quests.goal)) refuse("SVR_TEXT_NOTYETREWARD");
  quest.taken = "1";
  setItem(*list, place, quest.text());
  if (event == ranking) store(account, rankings);
  hand(request, {goodsType(content.number(quests.name, quest.row, "rewardtype")),
                 content.number(quests.name, quest.row, "rewardvalue")});
  if (event == special) count(request, Quest::getSpecialEvent);
  if (event == monthly) count(request, Quest::getMonthEvent);
  show(request, event, to_string(place), std::string(request.text(2)));
}

const NewDay day(newDay);
const Answers answers{{Totalpacket_type::OpenEventQuest, OpenEventQuest},
                      {Totalpacket_type::EventQuestReward, EventQuestReward}};

}  // namespace

std::string eventPeriods(int64_t now) {  // between them stand two that nobody reads
  return periodOf(Every::week, now).text(',') + "###" + periodOf(Every::month, now).text(',');
}

void countEvents(Request& request, const Deed& deed) {
  Account& account = request.account;
  const Content& content = request.world.content;
  countIn(content, account[Text::SpecialEvent], quests, deed, periodOf(Every::week, request.now).dayOf(request.now));
  countIn(content, account[Text::MonthlyEvent], quests, deed, account[Number::MonthAttendance]);
  auto rankings = rankingQuests(account);
  for (auto& [event, list] : rankings)
    if (rankingEvent(content, event, request.now).period.holds(request.now)) countIn(content, list, quests, deed);
  store(account, rankings);
  raiseScores(request, deed.kind, deed.amount);
}

}  // namespace server
