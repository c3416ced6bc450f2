// Players in rankings, and the rewards of ranking events. A reward is for a band of ranks, such as 4 to 10, or 10% to 30% of
// all players in the event.
#pragma once

#include "record.h"
#include "tables.h"

namespace wire {

struct RankedPlayer {
  int rank = 0;
  std::string name;
  int grade = 0;
  int64_t score = 0;
  std::array<int, 5> dice{};  // the kinds of dice in the player's deck
  auto fields() { return std::tie(rank, name, grade, score, dice); }
};

// Returns the row of the reward band for a place, or 0 if the place has no reward.
int rankBand(const Tables& tables, int event, int64_t place, int64_t players);

}  // namespace wire
