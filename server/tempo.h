// Keeps the two games of a battle in step, and their monsters alike.
#pragma once

#include "battle_clock.h"

namespace server {

// Lets the faster game wait for the slower one. The battle's clock follows the faster one, so that actions take effect
// neither late nor with a needless delay.
class Tempo {
 public:
  Tempo(const std::function<int64_t()>& steady, BattleClock& clock) : steady(steady), clock(clock) {}

  void enterStage(double start);  // a stage begins; `start` in battle time
  void resume();                  // the battle continues after a pause
  // Measures how long a machine's messages take: it answers each ping at once.
  void pingSent(int machine);
  void pongReceived(int machine);
  void reconnect(int machine);  // restarts the measurement: the new connection may use another network
  // Every half second, each machine reports how many seconds of the stage it has played. Returns for how many seconds it
  // must wait; 0: it plays on. `leadsClock` is true if the battle's clock may move forward to match the report.
  double report(int machine, double playedSeconds, bool alone, bool leadsClock);

 private:
  struct Machine {
    int64_t lastReport = 0;              // when its latest report arrived
    int64_t lastPing = 0;                // when the latest ping was sent
    int pendingPings = 0;                // number of pings
    std::optional<int64_t> roundTrip{};  // round-trip time in ms
    std::optional<double> lag{};         // seconds behind the battle's clock, in this stage
    std::optional<double> initialLag{};  // `lag` at the first report of this stage
    int64_t waitsUntil = 0;              // until then, the server has made it wait
    double totalWait = 0;                // total seconds of waiting in this stage
  };

  const std::function<int64_t()>& steady;
  BattleClock& clock;
  std::array<Machine, 2> machines;
  double stageStart = 0;
  int64_t stageEntered = 0, resumedAt = 0;
};

// The monsters' health as one game sees it.
struct FieldHealth {
  float time = -1;                                     // seconds in the stage
  std::map<std::pair<bool, int>, int64_t> monsters{};  // by whether it is on the game's own side, and by its serial number

  // Reads "seconds in the stage%monsters". Each monster is "serial&whether on the own side&health", separated by ^.
  static FieldHealth read(std::string_view text);
  std::string corrections(const FieldHealth& there) const;  // what the other game must correct
};

}  // namespace server
