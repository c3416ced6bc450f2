// The date for all players. A machine's own date may be wrong for a while: it was set by hand, or a time server hasn't
// answered yet. That would end everybody's week and season. So a jump of more than a day only counts after ten minutes.
#pragma once

#include "engine/clock.h"

namespace server {

int64_t timeSinceBoot();  // milliseconds, including those in which the machine slept

class SettledDate {
 public:
  using Time = std::function<int64_t()>;
  explicit SettledDate(Time machine = Clock::realDate, Time passed = timeSinceBoot) : machine(machine), passed(passed) {}
  int64_t operator()();

 private:
  Time machine, passed;
  std::optional<int64_t> boot, unconfirmed;  // date of the machine's start, and a new one that is in doubt
  int64_t unconfirmedSince = 0;              // when the doubt began, as timeSinceBoot()
};

}  // namespace server
