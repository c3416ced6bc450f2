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
  }
  void stop() {
    if (!stopped) stopped = steady();
  }
  bool runs() const { return !stopped; }
  int64_t ran() const { return (stopped ? *stopped : steady()) - stood; }  // ms, whatever was set
  void run() {
    const int64_t pause = stopped ? steady() - *std::exchange(stopped, std::nullopt) : 0;
    zero += pause;
    stood += pause;
  }

 private:
  const std::function<int64_t()>& steady;
  int64_t zero = 0, stood = 0;
  std::optional<int64_t> stopped;
};

}  // namespace server
