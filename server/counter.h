// Counts how often each player, address or the like has done something. After some minutes, all counts restart at 0.
#pragma once

namespace server {

template <int minutes>
class Counter {
 public:
  int count(std::string_view key, int64_t now, int more = 1) { return countOf(key, now) += more; }
  bool hasReached(int limit, std::string_view key, int64_t now) { return countOf(key, now) >= limit; }

 private:
  int& countOf(std::string_view key, int64_t now) {
    constexpr int64_t length = minutes * 60'000;
    if (now - began > length) {
      began = now;
      counts.clear();
    }
    return counts[std::string(key)];
  }

  int64_t began = 0;
  std::unordered_map<std::string, int> counts;
};

using MinuteCounter = Counter<1>;
using HourCounter = Counter<60>;
using DayCounter = Counter<24 * 60>;

}  // namespace server
