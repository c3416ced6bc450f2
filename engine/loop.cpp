#include "loop.h"

#include "clock.h"
#include "routines.h"
#include "state.h"
#include "touch.h"
#include "tree.h"
#include "trigger.h"

namespace Loop {
namespace {

struct Steps {
  std::vector<std::function<void()>> start, end;
};

Steps& steps() {
  static Steps steps;
  return steps;
}

void runAll(const std::vector<std::function<void()>>& list) {
  for (const auto& step : list) guarded("a step of", "the loop", step);
}

double timeToRun = 0;

}  // namespace

void onTickStart(std::function<void()> step) { steps().start.push_back(std::move(step)); }
void onTickEnd(std::function<void()> step) { steps().end.push_back(std::move(step)); }

void tick() {
  Clock::advance();
  Touch::handle();
  runAll(steps().start);
  Tree::ready();
  reportContacts();
  for (int order = 0; order <= int(Order::rest); ++order) Tree::update(Order(order));
  Routines::run();
  Timers::run();
  Tree::update(Order::animation);
  Tree::lateUpdate();
  Tree::ready();
  runAll(steps().end);
  Tree::free();
}

int run(double seconds) {
  ++frames;
  timeToRun =
      std::min(timeToRun + seconds, 0.25);  // drops longer delays: the game slows down instead of catching up in a rush
  int count = 0;
  for (; timeToRun >= Clock::tickSeconds; timeToRun -= Clock::tickSeconds, ++count) tick();
  return count;
}

void setInBackground(bool on) { Tree::setInBackground(on); }

void reset() {
  Routines::reset();
  Timers::reset();
  Tree::reset();
  Touch::reset();
  Clock::reset();
  resetState(Lifetime::run);
  timeToRun = 0;
  needsRedraw = true;
}

}  // namespace Loop
