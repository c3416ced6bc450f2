// How long a live battle waits for a player.
#pragma once

namespace server {

// A battle waits for a player in one of two ways. Either it is paused until their game has sent or loaded a snapshot, for at
// most a minute in total. Or it runs on and needs their report that the stage is over. The first missed report is forgiven;
// after the second, they can't come back.
class WaitBudget {
 public:
  void startWait(int64_t now) {  // the battle pauses for this player
    endWait(now);
    pauseDeadline = now + timeLeft;
  }
  void setReportDeadline(int64_t latest) {
    if (!isPausing() && reportDeadline == 0) reportDeadline = latest;
  }
  void clearReportDeadline() { reportDeadline = 0; }
  // Ends either kind of wait. `free` milliseconds of a pause don't count.
  void endWait(int64_t now, int64_t free = 0) {
    reportDeadline = 0;
    if (const int64_t until = std::exchange(pauseDeadline, 0))
      timeLeft = std::clamp<int64_t>(until + free - now, 0, timeLeft);
  }
  // True once when the player's time is up. The caller must then disconnect them.
  bool hasRunOut(int64_t now) {
    const int64_t latest = isPausing() ? pauseDeadline : reportDeadline;
    if (latest == 0 || now <= latest) return false;
    const bool isExcluded = !isPausing() && std::exchange(hasMissedReport, true);
    endWait(now);
    if (isExcluded) timeLeft = 0;
    return true;
  }
  void reduce(int64_t time) { timeLeft = std::max<int64_t>(timeLeft - time, 0); }  // milliseconds
  bool isPausing() const { return pauseDeadline > 0; }
  // Milliseconds for which the battle can still pause for them; 0: they can't come back.
  int64_t remaining() const { return timeLeft; }

 private:
  int64_t pauseDeadline = 0, reportDeadline = 0;  // deadlines on the steady clock; 0: none
  int64_t timeLeft = 60'000;
  bool hasMissedReport = false;
};

}  // namespace server
