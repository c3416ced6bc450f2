// Counts how often each player, address or the like has done something. All counts restart at 0 when a new minute, hour or
// day begins on the clock that `now` comes from.
#pragma once

namespace server {

template <int minutes>
class Counter {
 public:
  int count(std::string_view key, int64_t now, int more = 1) { return countOf(key, now) += more; }
  bool hasReached(int limit, std::string_view key, int64_t now) { return countOf(key, now) >= limit; }

 private:
  int& countOf(std::string_view key, int64_t now) {
    const int64_t current = now / (minutes * 60'000);
    if (std::exchange(period, current) != current) counts.clear();
    return counts[std::string(key)];
  }

  int64_t period = 0;  // the number of the minute, hour or day
  std::unordered_map<std::string, int> counts;
};

using MinuteCounter = Counter<1>;
using HourCounter = Counter<60>;
using DayCounter = Counter<24 * 60>;

}  // namespace server
