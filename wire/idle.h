// Gold that gathers while the player is away, and the missions of dice.
#pragma once

#include "tables.h"

namespace wire {

struct IdleGold {
  int64_t maxTime = 0;              // milliseconds after which no more gold gathers
  double perMinute = 0;             // gold per minute
  int64_t share = 0, vipBonus = 0;  // of `perMinute`, in ten-thousandths; the player gets the sum of both
};
struct IdleOwner {
  int64_t grade = 0, vip = 0;
  int64_t castles = 0;   // the step of castleGold that both castles have reached
  bool hasPass = false;  // true if the pass was valid at any time since gold was last collected
};
IdleGold idleGold(const Tables& tables, const IdleOwner& owner);

int64_t missionTime(const Tables& tables, int mission, int64_t vip);  // milliseconds

}  // namespace wire
