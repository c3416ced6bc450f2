// Points for the mastery tree. Players get them for combat power and VIP levels.
#pragma once

#include "tables.h"

namespace wire {

int64_t masteryPoints(const Tables& tables, int64_t highCombatPower, int64_t vip);
int64_t masteryPointsSpent(std::string_view masteries);  // as accounts store them: lines joined by #, points by &

}  // namespace wire
