#include "settled_date.h"

#include <ctime>

#include "engine/date.h"

namespace server {
namespace {

bool agree(std::optional<int64_t> one, int64_t other) { return one && std::abs(*one - other) <= dayMs; }

}  // namespace

int64_t timeSinceBoot() {
  timespec time{};
  clock_gettime(CLOCK_BOOTTIME, &time);
  return time.tv_sec * secondMs + time.tv_nsec / 1'000'000;
}

int64_t SettledDate::operator()() {
  constexpr int64_t confirmationTime = 10 * minuteMs;
  const int64_t time = passed(), reported = machine() - time;
  if (!boot || agree(boot, reported)) {
    boot = reported;
    unconfirmed.reset();
  } else if (!agree(unconfirmed, reported)) {
    unconfirmed = reported;
    unconfirmedSince = time;
    logs::warning("the machine's date has jumped to " + formatDate(reported + time) +
                  ". For the next ten minutes, the server still uses " + formatDate(*boot + time));
  } else if (time - unconfirmedSince > confirmationTime) {
    boot = reported;
  }
  return *boot + time;
}

}  // namespace server
