// A rate limit: one action per `pause` milliseconds on average, and up to `atOnce` actions in a burst.
#pragma once

namespace wire {

struct Pace {
  int atOnce = 5;
  int64_t pause = 1000;
  int64_t free = 0;  // time from which a full burst is allowed again
  bool allows(int64_t now) {
    if (free > now + (atOnce - 1) * pause) return false;
    free = std::max(free, now) + pause;
    return true;
  }
};

}  // namespace wire
