/*
 * Counts ticks in one shared state and derives dates from them. steady() fixes the date of tick 0
 * at its first call, so later changes of the device's clock don't affect it. The scale changes
 * game time only, never the dates.
 */
#include "clock.h"

#include <ctime>

namespace Clock {
namespace {

struct State {
  uint64_t ticks = 0;
  float scale = 1;
  int64_t anchor = 0;               // date of tick 0
  std::optional<int64_t> testDate;  // date of tick 0, if a test has set the date
} state;

// Computed from the total, so rounding doesn't add up: 1 tick gives 16 ms, 90 give 1500.
int64_t elapsed() { return int64_t(state.ticks * 1000 / ticksPerSecond); }

}  // namespace

uint64_t ticks() { return state.ticks; }
float delta() { return state.scale * tickSeconds; }
float scale() { return state.scale; }
void setScale(float scale) { state.scale = std::max(scale, 0.f); }
int64_t scaledTick() { return std::llround(state.scale * 1000); }

int64_t realDate() {
  const auto now = std::chrono::system_clock::now();
  const std::time_t seconds = std::chrono::system_clock::to_time_t(now);
  std::tm local{};
  localtime_r(&seconds, &local);
  const auto sinceEpoch = std::chrono::duration_cast<std::chrono::milliseconds>(now.time_since_epoch()).count();
  return sinceEpoch + int64_t(local.tm_gmtoff) * 1000;
}

int64_t steady() {
  if (!state.anchor) state.anchor = realDate() - elapsed();
  return state.anchor + elapsed();
}

int64_t deviceDate() { return state.testDate ? *state.testDate + elapsed() : realDate(); }

void setDeviceDate(int64_t milliseconds) {
  // Set to 10000 after 120 ticks, tick 0 gets 8000.
  state.testDate = milliseconds - elapsed();
  state.anchor = *state.testDate;
}

void advance() { ++state.ticks; }
void reset() { state = {}; }

}  // namespace Clock
