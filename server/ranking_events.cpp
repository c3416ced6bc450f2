#include "ranking_events.h"

#include "engine/format.h"
#include "goods.h"
#include "post.h"
#include "rankings.h"
#include "townsfolk.h"
#include "wire/ranking.h"

namespace server {
namespace {

constexpr int64_t daysOfResults = 3;

Every lengthOf(bool isGroup) { return isGroup ? Every::month : Every::week; }

std::string keyOf(const RankingEvent& event) {
  return std::to_string(event.row) + "_" + formatDate(event.period.start, "yyyy-MM-dd");
}

// Sends an event's prizes, but only once: if the date was ahead for a while, the same event ends again.
void pay(World& world, const RankingEvent& event) {
  const std::string paid = "prizes of " + keyOf(event);
  if (!world.accounts.note(paid).empty()) return;
  world.accounts.setNote(paid, "sent");
  const Content& content = world.content;
  const std::string title(content.cell(EventRankingTemplate_::Title_Key, event.row));
  updateTownsfolkScores(world, event);
  const auto all = world.accounts.topScores(event.board(), std::numeric_limits<int>::max());
  for (size_t i = 0; i < all.size(); ++i) {
    if (isTownsfolk(all[i].id)) continue;
    const int64_t place = int64_t(i) + 1;
    const int band = wire::rankBand(content, event.row, place, int64_t(all.size()));
    for (const wire::Goods& goods : content.goodsIn(EventRankingRewardTemplate_::rt1, band, 10))
      sendLetter(world, all[i].id, {goods, title, "POST_RANKING_DESC", {std::to_string(place)}});
  }
}

RankingEvent readKey(const Content& content, std::string_view key) {
  const int row = parseInt(item(key, 0, '_'));
  const bool isGroup = content.cell(EventRankingTemplate_::isGroup, row) == "1";
  return {row, isGroup, periodOf(lengthOf(isGroup), parseDate(item(key, 1, '_')))};
}

// Replaces the list of events in a note, and returns those that have left it. An event that leaves before its end stays in
// the list, because the server's date is wrong, or was.
std::vector<RankingEvent> removeEnded(World& world, const std::string& note, std::string events) {
  const Row stay = items(events);
  std::vector<RankingEvent> all;
  for (const std::string& key : items(world.accounts.note(note))) {
    if (std::ranges::find(stay, key) != stay.end()) continue;
    const RankingEvent event = readKey(world.content, key);
    if (event.period.end < world.now()) all.push_back(event);
    else addItem(events, '#', key);
  }
  world.accounts.setNote(note, events);
  return all;
}

void showDates(Content& content, const RankingEvent& event) {
  const auto [number, start, end] = event.period;
  content.set(EventRankingTemplate_::StartDay, event.row, formatDate(start));
  content.set(EventRankingTemplate_::EndDay, event.row, formatDate(end, event.isGroup ? "yyyy-MM-dd" : standardDate));
  content.set(EventRankingTemplate_::RewardDay, event.row, formatDate(end + daysOfResults * dayMs));
}

void showSeason(Content& content, int64_t now) {
  const int64_t month = periodOf(Every::month, now).start;  // a package is on sale for its first two weeks
  content.set(periodPackage_::start, 1, formatDate(month));
  content.set(periodPackage_::end, 1, formatDate(month + 14 * dayMs));
  constexpr int december = 12;
  constexpr const char *plain = "2", *winter = "9";  // the lobby's music; with the winter music, snow falls
  content.set(systemDataTemplate_::value1, int(Tunable::CurrentLobbySound),
              dateParts(now).month == december ? winter : plain);
}

}  // namespace

Board RankingEvent::board() const { return {isGroup ? coop : duels, keyOf(*this)}; }

std::vector<RankingEvent> rankingEvents(const Content& content, int64_t now) {
  std::vector<RankingEvent> all;
  for (const bool isGroup : {false, true}) {
    std::vector<int> rows;
    for (int row = 1; row <= content.rows(Table::EventRankingTemplate); ++row)
      if ((content.cell(EventRankingTemplate_::isGroup, row) == "1") == isGroup) rows.push_back(row);
    const Every length = lengthOf(isGroup);
    const int64_t last = periodOf(length, now).number, turns = int64_t(rows.size());
    for (int64_t turn = 0; turn < turns; ++turn)
      all.push_back({rows[size_t(turn)], isGroup, period(length, last - (last - turn) % turns)});
  }
  return all;
}

RankingEvent rankingEvent(const Content& content, int row, int64_t now) {
  const auto all = rankingEvents(content, now);
  const auto found = std::ranges::find(all, row, &RankingEvent::row);
  if (found == all.end()) throw std::runtime_error("there is no such event");
  return *found;
}

void raiseScores(Request& request, wire::DailyQuestIndex_ kind, int64_t amount) {
  using enum wire::DailyQuestIndex_;
  if (kind != battleWin && kind != wave) return;
  Accounts& accounts = request.world.accounts;
  const std::string& id = request.account.id;
  if (request.account[Text::nickname].empty()) return;  // the board would show no name
  for (const RankingEvent& event : rankingEvents(request.world.content, request.now)) {
    if (event.isGroup != (kind == wave) || !event.period.contains(request.now)) continue;
    const int64_t before = accounts.scoreOn(event.board(), id).value;
    accounts.setScore(event.board(), id, kind == wave ? std::max(before, amount) : before + amount, request.now);
  }
}

// Updates the townsfolk's scores. Each has a target, and approaches it steadily during the event.
void updateTownsfolkScores(World& world, const RankingEvent& event) {
  createTownsfolk(world);
  const auto [number, start, end] = event.period;
  const double elapsed = std::clamp(double(world.now() - start) / double(end - start), 0.0, 1.0);
  const std::string key = keyOf(event);
  for (int person = 0; person < townsfolkCount; ++person) {
    std::mt19937 luck(uint32_t(number * townsfolkCount + person));
    const int aim = 3 + townsfolkCount - person + int(luck() % 12);
    const int64_t score = int64_t(elapsed * aim);
    world.accounts.setScore(event.board(), townsperson(person), score, start + (end - start) * score / aim);
  }
}

void updateRankingEvents(World& world) {
  constexpr int64_t maxWait = 8 * dayMs;  // a week and some tolerance; if more is left, the date was ahead
  const int64_t now = world.now();
  if (now < world.nextPeriod && now > world.nextPeriod - maxWait) return;
  world.nextPeriod = now + minuteMs;  // a retry, in case something below fails, for example because the disk is full
  std::string running, shown;
  for (const RankingEvent& event : rankingEvents(world.content, now)) {
    showDates(world.content, event);
    addItem(shown, '#', keyOf(event));
    if (event.period.contains(now)) addItem(running, '#', keyOf(event));
  }
  showSeason(world.content, now);
  world.content.publish();
  Accounts::Transaction transaction(world.accounts);
  for (const RankingEvent& event : removeEnded(world, "ranking events that run", running)) pay(world, event);
  std::string kept = shown;  // keeps scores for one period more, in case the date is corrected
  for (const RankingEvent& event : removeEnded(world, "ranking events on show", shown)) addItem(kept, '#', keyOf(event));
  for (const RankingEvent& event : removeEnded(world, "ranking events whose scores are kept", kept))
    world.accounts.clear(event.board());
  transaction.commit();
  world.nextPeriod = std::min(periodOf(Every::week, now).end, periodOf(Every::month, now).end) + secondMs;
}

}  // namespace server
