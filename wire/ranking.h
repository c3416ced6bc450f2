// Ranking events pay by bands of ranks: from 4 to 10, or from 10% to 30% of all who take part.
#pragma once

#include "tables.h"

namespace wire {

int rankBand(const Tables& tables, int event, int64_t place, int64_t players);  // its row; 0: that place gets nothing

}  // namespace wire
