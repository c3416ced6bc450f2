// How long a live battle waits for a player.
#pragma once

namespace server {

// A battle waits for a player in one of two ways. Either it is paused until they act, for at most a minute in total. Or it
// runs on and needs their report that the stage is over. The first missed report is forgiven; after the second, they can't
// come back.
class Patience {
 public:
  void standStill(int64_t now) {  // until they are back, or until their game has sent a snapshot
    stop(now);
    standsUntil = now + timeLeft;
  }
  void expectReport(int64_t latest) {
    if (!standsStill() && reportDue == 0) reportDue = latest;
  }
  void forgetReport() { reportDue = 0; }
  // Ends the wait. `free` milliseconds of it don't count.
  void stop(int64_t now, int64_t free = 0) {
    reportDue = 0;
    if (const int64_t until = std::exchange(standsUntil, 0)) timeLeft = std::clamp<int64_t>(until + free - now, 0, timeLeft);
  }
  // True once when the player's time is up. The caller must then disconnect them.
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
  int64_t left() const { return timeLeft; }  // ms for which the battle can still pause for them; 0: they can't come back

 private:
  int64_t standsUntil = 0, reportDue = 0;  // deadlines on the steady clock; 0: none
  int64_t timeLeft = 60'000;
  bool hasHeldUp = false;
};

}  // namespace server
