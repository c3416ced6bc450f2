// Points for the mastery tree: combat power and VIP levels bring them.
#pragma once

#include "tables.h"

namespace wire {

int64_t masteryPoints(const Tables& tables, int64_t highCombatPower, int64_t vip);
int64_t masteryPointsSpent(std::string_view masteries);  // as accounts keep them: lines by #, in each its points by &

}  // namespace wire
