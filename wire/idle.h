// While the player is away: gold gathers, and dice are on missions.
#pragma once

#include "tables.h"

namespace wire {

struct IdleGold {
  int64_t longest = 0;         // milliseconds, after which no more gathers
  double basic = 0;            // a minute
  int64_t own = 0, byVip = 0;  // how much of it the player gets, in ten-thousandths
};
struct IdleOwner {
  int64_t grade = 0, vip = 0;
  int64_t castles = 0;   // the step of castleGold that both have reached
  bool hasPass = false;  // that counts for all that has gathered under it, also when it has ended meanwhile
};
IdleGold idleGold(const Tables& tables, const IdleOwner& owner);

int64_t missionTime(const Tables& tables, int mission, int64_t vip);  // milliseconds

}  // namespace wire
