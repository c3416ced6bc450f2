// Event quests: those for each day of the week and the month, and those of ranking events.
#include "engine/format.h"
#include "server/events.h"
#include "server/goods.h"
#include "server/post.h"
#include "server/quests.h"
#include "server/ranking_events.h"

namespace server {
namespace {

using std::to_string;

using Columns = EventQuestTemplate_;
constexpr QuestTable quests{Columns::questtype, Columns::questvalue, Columns::needvalue};
enum Event { special = 2, monthly, ranking };  // as requests, records and the table number them

std::string newList(const Content& content, Event event, int64_t group = 0) {
  std::string list;
  for (int row = 1; row <= content.rows(Table::EventQuestTemplate); ++row)
    if (content.number(Columns::eventtype, row) == event && content.number(Columns::LinkRankingIndex, row) == group)
      addItem(list, '#', ListedQuest{.row = row}.text());
  return list;
}

bool isReached(const Content& content, const ListedQuest& quest) {
  const int64_t goal = content.number(quests.goal, quest.row);  // 0: the quest doesn't exist any more
  return goal > 0 && quest.progress >= goal;
}

wire::Goods rewardOf(const Content& content, const ListedQuest& quest) {
  return content.goodsIn(Columns::rewardtype, quest.row);
}

// Closes a list of quests. Rewards that are left come by post.
void closeList(Request& request, std::string& list) {
  std::vector<wire::Goods> left;
  auto quests = ListedQuest::readAll(list);
  for (size_t place = 0; place < quests.size(); ++place) {
    ListedQuest& quest = quests[place];
    if (quest.taken != "0" || !isReached(request.world.content, quest)) continue;
    left.push_back(rewardOf(request.world.content, quest));
    quest.taken = "1";
    setItem(list, place, quest.text());
  }
  sendUnclaimed(request, left, "POST_EVENT_TITLE", "POST_LEFT_DESC");
}

// Starts a new list when a new period has begun.
void updateList(Request& request, const std::string& event, const Period& period, std::string& list,
                const std::string& fresh) {
  if (isInPeriod(request.account, "event " + event, period)) return;
  closeList(request, list);
  list = enterPeriod(request.account, "event " + event, period, list).value_or(fresh);
}

// The lists of all ranking events are in one text, such as "1_0*36*2#0*37*0&2_".
using RankingQuests = std::map<int, std::string>;

RankingQuests rankingQuests(const Account& account) {
  RankingQuests all;
  for (const auto entry : split(account[Text::RankingEvent], '&'))
    if (const size_t end = entry.find('_'); end != entry.npos)
      all.emplace(parseInt(entry.substr(0, end)), entry.substr(end + 1));
  return all;
}
void store(Account& account, const RankingQuests& all) {
  account[Text::RankingEvent] = join(all, '&', [](const auto& one) { return to_string(one.first) + "_" + one.second; });
}

bool canClaim(const RankingEvent& event, int64_t now) { return now <= event.period.end + dayMs; }

void updateRankingQuests(Request& request) {
  const Content& content = request.world.content;
  RankingQuests all = rankingQuests(request.account);
  for (const RankingEvent& event : rankingEvents(content, request.now)) {
    std::string& list = all[event.row];
    if (!canClaim(event, request.now)) closeList(request, list);
    updateList(request, to_string(event.row), event.period, list,
               newList(content, ranking, content.number(EventRankingTemplate_::QuestGroup, event.row)));
  }
  store(request.account, all);
}

void show(Request& request, Event event, const std::string& quest, const std::string& place) {
  request.show(BT_::UpdateEventQuest, to_string(event), quest, place);
}

void newDate(Request& request) {
  Account& account = request.account;
  const Content& content = request.world.content;
  const Period month = periodOf(Every::month, request.now);
  int64_t& attended = account[Number::MonthAttendance];
  if (!isInPeriod(account, "event month", month))
    attended = parseLong(enterPeriod(account, "attendance", month, to_string(attended)).value_or("0"));
  updateList(request, "month", month, account[Text::MonthlyEvent], newList(content, monthly));
  updateList(request, "week", periodOf(Every::week, request.now), account[Text::SpecialEvent], newList(content, special));
  updateRankingQuests(request);
}

void newDay(Request& request) {
  const int64_t attended = ++request.account[Number::MonthAttendance];
  countEvents(request, {Quest::LoginConnect, 1});
  show(request, special, "0", "");
  show(request, monthly, to_string(attended - 1), "");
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
    const auto one = std::next(rankings.begin(), request.number(2, 0, int(rankings.size()) - 1));
    if (!canClaim(rankingEvent(content, one->first, request.now), request.now)) refuse("SVR_TEXT_EVENTOVER");
    list = &one->second;
  }
  ListedQuest quest = ListedQuest::read(item(*list, place));
  if (quest.taken != "0") refuse("SVR_TEXT_ALREADYREWARD");
  const bool reached = isReached(content, quest);
  // It was yesterday's quest, whose reward comes by post. The game now shows today's.
  if (!reached && request.isNewDay) return;
  if (!reached) refuse("SVR_TEXT_NOTYETREWARD");
  quest.taken = "1";
  setItem(*list, place, quest.text());
  if (event == ranking) store(account, rankings);
  giveAndShow(request, rewardOf(content, quest));
  if (event == special) count(request, Quest::getSpecialEvent);
  if (event == monthly) count(request, Quest::getMonthEvent);
  show(request, event, to_string(place), std::string(request.text(2)));
}

const NewDate date(newDate);
const NewDay day(newDay);
const Answers answers{{Totalpacket_type::OpenEventQuest, OpenEventQuest},
                      {Totalpacket_type::EventQuestReward, EventQuestReward}};

}  // namespace

std::string eventPeriods(int64_t now) {  // the two fields between them are unused
  return periodOf(Every::week, now).text(',') + "###" + periodOf(Every::month, now).text(',');
}

void countEvents(Request& request, const PlayerAction& action) {
  Account& account = request.account;
  const Content& content = request.world.content;
  countIn(content, account[Text::SpecialEvent], quests, action);
  countIn(content, account[Text::MonthlyEvent], quests, action, account[Number::MonthAttendance]);
  auto rankings = rankingQuests(account);
  for (const RankingEvent& event : rankingEvents(content, request.now))  // accounts may still list past events
    if (const auto list = rankings.find(event.row); list != rankings.end() && event.period.contains(request.now))
      countIn(content, list->second, quests, action);
  store(account, rankings);
  raiseScores(request, action.kind, action.amount);
}

}  // namespace server
