// The seconds of a battle, as the faster of its players counts them.
#pragma once

namespace server {

class BattleClock {
 public:
  explicit BattleClock(const std::function<int64_t()>& steady) : steady(steady) {}

  double seconds() const { return double((stopped ? *stopped : steady()) - zero) / 1000; }
  void set(double seconds) {
    constexpr double longest = 1e6;
    if (!(std::abs(seconds) < longest)) throw std::runtime_error("no battle lasts so long");
    zero = (stopped ? *stopped : steady()) - int64_t(seconds * 1000);
    earliest = zero - tolerance;
  }
  // A machine that is so many seconds ahead. Time runs no faster there: whoever says so in each wave would make what the
  // other one does wait longer and longer. By how much it was moved.
  double follow(double seconds) {
    const int64_t before = std::exchange(zero, std::max<int64_t>(zero - std::llround(seconds * 1000), earliest));
    earliest = std::max(earliest, zero - tolerance);  // nobody makes up for what the other one has waited
    return double(before - zero) / 1000;
  }
  void stop() {
    if (!stopped) stopped = steady();
  }
  bool runs() const { return !stopped; }
  int64_t ran() const { return (stopped ? *stopped : steady()) - stood; }  // ms, whatever was set
  void run() {
    const int64_t pause = stopped ? steady() - *std::exchange(stopped, std::nullopt) : 0;
    zero += pause;
    earliest += pause;
    stood += pause;
  }

 private:
  const std::function<int64_t()>& steady;
  static constexpr int64_t tolerance = 500;  // ms
  int64_t zero = 0, earliest = 0, stood = 0;
  std::optional<int64_t> stopped;
};

}  // namespace server
