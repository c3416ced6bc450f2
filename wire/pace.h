// How fast a player may do something again and again, in milliseconds. A few times may come at once.
#pragma once

namespace wire {

struct Pace {
  int atOnce = 5;
  int64_t pause = 1000;
  int64_t free = 0;  // when there is nothing to wait for any more
  bool allows(int64_t now) {
    if (free > now + (atOnce - 1) * pause) return false;
    free = std::max(free, now) + pause;
    return true;
  }
};

}  // namespace wire
