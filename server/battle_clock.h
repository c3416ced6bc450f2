// The time of a live battle. It follows the faster of its two games.
#pragma once

namespace server {

class BattleClock {
 public:
  explicit BattleClock(const std::function<int64_t()>& steady) : steady(steady) {}

  double seconds() const { return double((pausedAt ? *pausedAt : steady()) - zero) / 1000; }
  void set(double seconds) {
    constexpr double maxSeconds = 1e6;
    if (!(std::abs(seconds) < maxSeconds)) throw std::runtime_error("an impossible battle time");
    zero = (pausedAt ? *pausedAt : steady()) - int64_t(seconds * 1000);
    minZero = zero - tolerance;
  }
  // Moves the clock forward by these seconds, or back if they are negative. Returns by how many it has moved. It can't move
  // forward without limit: a cheating game could claim to be ahead in every wave, and so delay the other player's actions
  // more and more.
  double adjust(double seconds) {
    const int64_t before = std::exchange(zero, std::max<int64_t>(zero - std::llround(seconds * 1000), minZero));
    minZero = std::max(minZero, zero - tolerance);  // time lost by waiting can't be regained
    return double(before - zero) / 1000;
  }
  void pause() {
    if (!pausedAt) pausedAt = steady();
  }
  bool isRunning() const { return !pausedAt; }
  // Milliseconds on the steady clock, without pauses. set() and adjust() don't change this.
  int64_t elapsed() const { return (pausedAt ? *pausedAt : steady()) - pausedTime; }
  void resume() {
    const int64_t duration = pausedAt ? steady() - *std::exchange(pausedAt, std::nullopt) : 0;
    zero += duration;
    minZero += duration;
    pausedTime += duration;
  }

 private:
  const std::function<int64_t()>& steady;
  static constexpr int64_t tolerance = 500;  // ms by which adjust() can move the clock ahead
  int64_t zero = 0, minZero = 0, pausedTime = 0;
  std::optional<int64_t> pausedAt;
};

}  // namespace server
