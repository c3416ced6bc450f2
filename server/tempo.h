// Two machines play the same battle: they keep step, and their monsters stay alike.
#pragma once

#include "battle_clock.h"

namespace server {

// Who is ahead waits for the other one, and the battle's clock goes with the faster one: what they do must neither come
// late nor wait.
class Tempo {
 public:
  Tempo(const std::function<int64_t()>& steady, BattleClock& clock) : steady(steady), clock(clock) {}

  void enter(double start);  // a stage begins at that second of the battle
  void goOn();               // the battle has stood still
  // A machine is asked for an answer at once: that tells how long its reports take.
  void ask(int machine);
  void answer(int machine);
  void reconnect(int machine);  // over another network, perhaps
  // Each machine tells every half second how far it is in the stage. How long it must wait; 0: it goes on.
  double report(int machine, double told, bool alone, bool leadsClock);

 private:
  struct Machine {
    int64_t reported = 0;          // when it last told its time
    int64_t asked = 0;             // the last question
    int unanswered = 0;            // questions
    std::optional<int64_t> way{};  // ms there and back
    std::optional<double> lag{};   // seconds behind the clock, in this stage
    std::optional<double> base{};  // the same when it first told its time
    int64_t waitsUntil = 0;        // was told to let the other one catch up
    double waited = 0;             // seconds, in this stage
  };

  const std::function<int64_t()>& steady;
  BattleClock& clock;
  std::array<Machine, 2> machines;
  double stageStart = 0;
  int64_t entered = 0, wentOn = 0;
};

// The monsters' health as one machine sees it.
struct FieldHealth {
  float time = -1;                                     // seconds in the stage
  std::map<std::pair<bool, int>, int64_t> monsters{};  // by whether on the own side and serial

  // "seconds in the stage%monsters", each "serial&whether on the own side&health", with ^ between them.
  static FieldHealth read(std::string_view text);
  std::string drifted(const FieldHealth& there) const;  // what the other machine must correct
};

}  // namespace server
