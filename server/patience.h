// How long a player of a battle is waited for.
#pragma once

namespace server {

// Either the battle stands still for them, for a minute in all, or it goes on and needs their report that a stage is over.
// Who doesn't send that is forgiven once, and then stays out.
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
  void stop(int64_t now, int64_t free = 0) {  // waiting: they have come. So much of it costs them nothing
    reportDue = 0;
    if (const int64_t until = std::exchange(standsUntil, 0)) timeLeft = std::clamp<int64_t>(until + free - now, 0, timeLeft);
  }
  // True: they were waited for long enough. It is said once, and they must be hung up.
  bool isOver(int64_t now) {
    const int64_t latest = standsStill() ? standsUntil : reportDue;
    if (latest == 0 || now <= latest) return false;
    const bool staysOut = !standsStill() && std::exchange(hasHeldUp, true);
    stop(now);
    if (staysOut) timeLeft = 0;
    return true;
  }
  void shorten(int64_t time) { timeLeft = std::max<int64_t>(timeLeft - time, 0); }
  bool standsStill() const { return standsUntil > 0; }
  int64_t left() const { return timeLeft; }  // ms that the battle can still stand still for them; 0: they stay out

 private:
  int64_t standsUntil = 0, reportDue = 0;  // 0: nobody waits for that
  int64_t timeLeft = 60'000;
  bool hasHeldUp = false;
};

}  // namespace server
