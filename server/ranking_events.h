// Ranking events. In duels, players compete for a week; in co-op, for a month. Then the best receive prizes by post, and the
// next event begins. Events of the same kind take turns.
#pragma once
#include "calendar.h"
#include "request.h"

namespace server {

struct RankingEvent {
  int row;        // of EventRankingTemplate
  bool isGroup;   // true for co-op, although each player has their own score
  Period period;  // the latest one
  Board board() const;
};
std::vector<RankingEvent> rankingEvents(const Content& content, int64_t now);
RankingEvent rankingEvent(const Content& content, int row, int64_t now);  // throws if there is none

void raiseScores(Request& request, wire::DailyQuestIndex_ kind, int64_t amount);  // counts what a player has just done
void updateTownsfolkScores(World& world, const RankingEvent& event);

// Starts and ends events when they are due. Called before each request.
void updateRankingEvents(World& world);

}  // namespace server
