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

void all(const std::vector<std::function<void()>>& list) {
  for (const auto& step : list) guarded("a step of", "the loop", step);
}

double owed = 0;

}  // namespace

void onTickStart(std::function<void()> step) { steps().start.push_back(std::move(step)); }
void onTickEnd(std::function<void()> step) { steps().end.push_back(std::move(step)); }

void tick() {
  Clock::advance();
  Touch::handle();
  all(steps().start);
  Tree::ready();
  contacts();
  for (int order = 0; order <= int(Order::rest); ++order) Tree::update(Order(order));
  Routines::run();
  Timers::run();
  Tree::update(Order::animation);
  Tree::lateUpdate();
  Tree::ready();
  all(steps().end);
  Tree::free();
}

int run(double seconds) {
  ++frames;
  owed = std::min(owed + seconds, 0.25);  // drops longer delays: the game slows down instead of catching up in a rush
  int count = 0;
  for (; owed >= Clock::tickSeconds; owed -= Clock::tickSeconds, ++count) tick();
  return count;
}

void away(bool on) { Tree::away(on); }

void reset() {
  Routines::reset();
  Timers::reset();
  Tree::reset();
  Touch::reset();
  Clock::reset();
  resetState(Lifetime::run);
  owed = 0;
  pictureChanged = true;
}

}  // namespace Loop
