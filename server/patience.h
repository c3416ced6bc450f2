// How long a player of a battle is waited for.
#pragma once

namespace server {

// The battle stands still for them for a minute, in all. Who doesn't report the end of a stage is forgiven once.
class Patience {
 public:
  void standStill(int64_t now) {  // until they are back, or until their game has described the battle
    stop(now);
    standsUntil = now + timeLeft;
  }
  void expectReport(int64_t latest) {
    if (!standsStill() && reportDue == 0) reportDue = latest;
  }
  void forgetReport() { reportDue = 0; }
  void stop(int64_t now) {  // waiting
    reportDue = 0;
    if (const int64_t until = std::exchange(standsUntil, 0)) timeLeft = std::max<int64_t>(until - now, 0);
  }
  bool ends(int64_t now) {  // it has: they were hung up
    const int64_t latest = standsStill() ? standsUntil : reportDue;
    if (latest == 0 || now <= latest) return false;
    const bool isForgiven = standsStill() || !std::exchange(hasHeldUp, true);
    stop(now);
    if (!isForgiven) timeLeft = 0;
    return true;
  }
  void shorten(int64_t time) { timeLeft = std::max<int64_t>(timeLeft - time, 0); }
  bool standsStill() const { return standsUntil > 0; }
  int64_t left() const { return timeLeft; }  // ms; 0: they stay out

 private:
  int64_t standsUntil = 0, reportDue = 0;  // 0: nobody waits for that
  int64_t timeLeft = 60'000;
  bool hasHeldUp = false;
};

}  // namespace server
