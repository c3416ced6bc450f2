// What a ranking says of a player. Ranking events pay by bands of ranks: from 4 to 10, or from 10% to 30% of all who take
// part.
#pragma once

#include "record.h"
#include "tables.h"

namespace wire {

struct RankedPlayer {
  int rank = 0;
  std::string name;
  int grade = 0;
  int64_t score = 0;
  std::array<int, 5> dice{};  // their kinds
  auto fields() { return std::tie(rank, name, grade, score, dice); }
};

int rankBand(const Tables& tables, int event, int64_t place, int64_t players);  // its row; 0: that place gets nothing

}  // namespace wire
