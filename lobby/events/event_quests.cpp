#include "event_quests.h"

#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/date.h"
#include "engine/format.h"
#include "net/account_load.h"
#include "net/answers.h"
#include "net/server_clock.h"
#include "wire/listed_quest.h"

using namespace GameDataManager;
using playerinfo::Data_string;
using playerinfo::ST_characterdata_string;

namespace ProcessButton {

const GameManager::AccountParts parts{
    {GameManager::AccountPart::eventQuest, [](std::string_view text) { eventPeriods = std::string(text); }}};

bool EventPeriod::isRunning(int64_t extraTime) const {
  const int64_t now = GameManager::GetDatetimeNow();
  return start <= now && now <= end + extraTime && end > 0;
}

std::string EventPeriod::text() const {
  return formatText(TextManager::GetString("PB_EVENTQUEST_SPECIAL_DAY"), dayOf(start), dayOf(end));
}

std::string dayOf(int64_t date) { return formatDate(date, "yyyy-MM-dd"); }

std::string endsIn(int64_t end) {
  using TextManager::GetString;
  const int64_t left = std::max<int64_t>(end - GameManager::GetDatetimeNow(), 0);
  if (left <= dayMs) return formatText(GetString("PB_TEXT_ENDAFTERTIME"), formatSpan(left));
  return formatText(GetString("PB_TEXT_ENDAFTERDAY"), left / dayMs);
}

EventPeriod periodOf(EventKind kind) {
  const auto periods = split(*eventPeriods, '#');
  const size_t place = kind == EventKind::special ? 0 : 3;
  const auto dates = split(place < periods.size() ? periods[place] : "", ',');
  const auto start = readDate(dates[0]), end = dates.size() > 1 ? readDate(dates[1]) : std::nullopt;
  return start && end ? EventPeriod{*start, *end} : EventPeriod();
}

EventPeriod periodOfRanking(int event) {
  const auto day = [event](EventRankingTemplate_ column) { return readDate(cell(column, event)).value_or(0); };
  return {day(EventRankingTemplate_::StartDay), day(EventRankingTemplate_::EndDay)};
}

float EventQuest::goal() const { return decimal(EventQuestTemplate_::questvalue, row); }

std::vector<EventQuest> eventQuests(std::string_view list) {
  std::vector<EventQuest> all;
  const auto listed = wire::ListedQuest::readAll(list);
  for (size_t place = 0; place < listed.size(); ++place)
    if (const auto& [claimed, row, progress, die] = listed[place]; row > 0)
      all.push_back({int(place), row, progress, claimed != "0"});
  return all;
}

std::vector<EventQuest> eventQuests(EventKind kind) {
  return eventQuests(Data_string[kind == EventKind::special ? ST_characterdata_string::SpecialEvent
                                                            : ST_characterdata_string::MonthlyEvent]);
}

int claimable(const std::vector<EventQuest>& quests) { return int(std::ranges::count_if(quests, &EventQuest::claimable)); }

std::vector<RankingQuests> rankingQuests() {
  std::vector<RankingQuests> all;
  for (const auto entry : split(Data_string[ST_characterdata_string::RankingEvent], '&')) {
    const size_t end = std::min(entry.find('_'), entry.size());
    all.push_back({readInt(entry.substr(0, end)).value_or(0), eventQuests(entry.substr(std::min(end + 1, entry.size())))});
  }
  return all;
}

int claimableEventQuests() {
  int count = 0;
  for (const EventKind kind : {EventKind::special, EventKind::monthly})
    if (periodOf(kind).isRunning()) count += claimable(eventQuests(kind));
  for (const auto& [event, quests] : rankingQuests())
    if (event > 0 && periodOfRanking(event).isRunning()) count += claimable(quests);
  return count;
}

}  // namespace ProcessButton
