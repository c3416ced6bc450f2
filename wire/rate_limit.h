// A rate limit: one action per `interval` milliseconds on average, and up to `burst` actions in a burst.
#pragma once

namespace wire {

struct RateLimit {
  int burst = 5;
  int64_t interval = 1000;
  int64_t fullBurstAt = 0;  // time from which a full burst is allowed again
  bool allows(int64_t now) {
    if (fullBurstAt > now + (burst - 1) * interval) return false;
    fullBurstAt = std::max(fullBurstAt, now) + interval;
    return true;
  }
};

}  // namespace wire
