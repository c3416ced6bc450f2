// The date that players live by. A machine's own may be wrong for a moment: set by hand, or old until a time server has
// answered. Everybody's week and season would end. So a leap of more than a day counts once it has lasted for ten minutes.
#pragma once

#include "engine/clock.h"

namespace server {

int64_t timeSinceBoot();  // milliseconds, also those in which the machine slept

class SettledDate {
 public:
  using Time = std::function<int64_t()>;
  explicit SettledDate(Time machine = Clock::system, Time passed = timeSinceBoot) : machine(machine), passed(passed) {}
  int64_t operator()();

 private:
  Time machine, passed;
  std::optional<int64_t> boot, doubted;  // the date at which the other clock began; and what the machine says instead
  int64_t since = 0;                     // on that clock
};

}  // namespace server
