// Counts how often each player, address or the like has done something, within one or more minutes.
#pragma once

namespace server {

template <int minutes>
class Times {
 public:
  int count(std::string_view who, int64_t now, int more = 1) { return timesOf(who, now) += more; }
  bool holds(int times, std::string_view who, int64_t now) { return timesOf(who, now) >= times; }

 private:
  int& timesOf(std::string_view who, int64_t now) {
    constexpr int64_t length = minutes * 60'000;
    if (now - began > length) {
      began = now;
      times.clear();
    }
    return times[std::string(who)];
  }

  int64_t began = 0;
  std::unordered_map<std::string, int> times;
};

using Minute = Times<1>;
using Hour = Times<60>;

}  // namespace server
