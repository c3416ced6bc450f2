// Ranking events: players compete for a week, those for groups last a month. Then the best are paid by post, and the next
// one begins. Several of a kind take turns.
#pragma once
#include "calendar.h"
#include "request.h"

namespace server {

struct RankingEvent {
  int row;  // of EventRankingTemplate
  bool isGroup;
  Period period;  // its latest one
  Board board() const;
};
std::vector<RankingEvent> rankingEvents(const Content& content, int64_t now);
RankingEvent rankingEvent(const Content& content, int row, int64_t now);  // throws when there is none

void raiseScores(Request& request, wire::DailyQuestIndex_ kind, int64_t amount);  // by what a player has just done
void letTownsfolkCompete(World& world, const RankingEvent& event);

// Ends and begins them when their time has come: before each request.
void followCalendar(World& world);

}  // namespace server
