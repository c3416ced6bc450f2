/*
 * Runs the routines and named timers of components, tick by tick. Starting a routine runs it up to
 * its first wait and adds it to `active`; from then on, Routines::run() counts its wait down and
 * resumes it when due. A routine that waits for another is resumed by end() instead. Routines and
 * timers that are over are only marked, and leave their lists at the end of a run, so that calls
 * made during the run can start and stop others.
 */
#include "routines.h"

#include "clock.h"

using routine_detail::State;
using routine_detail::Wait;

namespace {

// In order of starting. Never destroyed: at the program's end, routines would undo things in a tree that is already gone.
auto& active = *new std::vector<std::shared_ptr<State>>;

// Lets one tick of a routine's wait pass. True if the routine can continue.
bool isDue(State& state) {
  // A second is 60000 thousandths. With a scaled tick of 1000, Seconds(0.5) starts at 30000, so a
  // routine that begins to wait in tick 10 continues in tick 40.
  switch (state.wait) {
    case Wait::tick: return true;
    case Wait::game: return (state.left -= Clock::scaledTick()) <= 0;
    case Wait::real: return (state.left -= 1000) <= 0;
    case Wait::test: return state.test();
    case Wait::routine: return false;  // resumed when the other routine ends
  }
  return true;
}

}  // namespace

// Returning normally takes the routine to its final suspension. resume() then ends it like a
// finished one, and routines waiting for it go on.
void Routine::promise_type::unhandled_exception() {
  try {
    throw;
  } catch (const std::exception& error) {
    logs::error(std::string("a routine of ") + (state_->owner ? state_->owner->type().name : "nobody") +
                " failed: " + error.what());
  }
}

bool routine_detail::await(State& waiting, const std::shared_ptr<State>& awaited) {
  if (!awaited) return false;
  // The awaited routine gets the same owner, so stopAllOf() stops both. It may already end during
  // this start, and then there is nothing to wait for.
  if (!awaited->started) Routines::start(waiting.owner, awaited);
  if (awaited->ended || awaited->stopped) return false;
  for (const auto& routine : active)
    if (routine.get() == &waiting) awaited->waiting.push_back(routine);
  return true;
}

bool RoutineRef::running() const {
  const auto state = state_.lock();
  return state && state->started && !state->ended && !state->stopped;
}

void RoutineRef::stop() const {
  const auto state = state_.lock();
  if (!state || state->ended) return;
  // The frame of a running routine must not be destroyed. The flag makes its next wait suspend in
  // any case, and then resume() ends it.
  state->stopped = true;
  if (!state->running) Routines::end(*state);
}

RoutineRef Routines::start(Component* owner, const std::shared_ptr<State>& state) {
  if (!state || state->started) return RoutineRef(state);
  state->started = true;
  state->owner = owner;
  if (state->stopped) return {};
  // Before the first run, because await() looks in `active` for the shared pointer of the waiting
  // routine.
  active.push_back(state);
  resume(state);
  return RoutineRef(state);
}

void Routines::resume(const std::shared_ptr<State>& state) {
  state->lastRunTick = Clock::ticks();
  state->running = true;
  state->frame.resume();
  state->running = false;
  if (state->frame.done() || state->stopped) end(*state);
}

void Routines::end(State& state) {
  // Marked first: destroying the frame runs its OnScopeExit objects, which may stop this routine
  // again.
  if (std::exchange(state.ended, true)) return;
  if (const auto frame = std::exchange(state.frame, nullptr)) frame.destroy();
  for (const auto& waiting : std::exchange(state.waiting, {}))
    if (const auto other = waiting.lock(); other && !other->ended && !other->stopped) {
      // A routine that has already run in this tick continues in the next one, others at once.
      // This also happens if the awaited routine was stopped.
      if (other->lastRunTick == Clock::ticks() || other->running) other->wait = Wait::tick;
      else resume(other);
    }
}

void Routines::stopAllOf(const Component& owner) {
  // By index, as undoing or resuming something can start routines and make the vector grow.
  for (size_t i = 0; i < active.size(); ++i)
    if (active[i]->owner == &owner) RoutineRef(active[i]).stop();
}

void Routines::run() {
  for (size_t i = 0; i < active.size(); ++i) {
    // A copy of the pointer, as a resumed routine may add to `active` and move its elements.
    const auto state = active[i];
    if (state->ended || state->lastRunTick == Clock::ticks()) continue;
    bool ready = true;
    guarded("a waiting routine of", state->owner ? state->owner->type().name : "nobody", [&] { ready = isDue(*state); });
    // The test itself may have stopped this routine, and then its frame is gone.
    if (ready && !state->ended) resume(state);
  }
  std::erase_if(active, [](const auto& state) { return state->ended; });
}

void Routines::reset() {
  // Over a copy, as stopping can start further routines. clear() drops those too.
  for (const auto& state : std::vector(active)) RoutineRef(state).stop();
  active.clear();
}

RoutineRef Component::start(Routine routine) {
  if (!node_.visible()) {
    logs::errorOnce(type_->name + " on hidden \"" + node_.name() + "\" can't start a routine");
    return {};
  }
  hasRoutines_ = true;
  return Routines::start(this, routine.state_);
}

void Component::stopRoutines() { Routines::stopAllOf(*this); }

// Timers

namespace {

// The owner and the name together identify a timer. The owner is only compared, never
// dereferenced.
struct Timer {
  const Component* owner;
  std::string name;
  int64_t left, period;  // thousandths of a tick; period 0: once
  std::function<void()> call;
  bool ended = false;
};

std::deque<Timer> timers;  // a deque: new timers don't move the running one

int64_t toThousandths(float seconds) { return std::llround(double(seconds) * 60000); }

Timer* runningTimer(const Component& owner, std::string_view name) {
  for (Timer& timer : timers)
    if (!timer.ended && timer.owner == &owner && timer.name == name) return &timer;
  return nullptr;
}

void begin(const Component& owner, std::string_view name, float delay, float period, std::function<void()> call) {
  // A running timer keeps its remaining time, and `delay` is ignored: with 0.5 s left, a new
  // after() of 2 s still calls in 0.5 s, but with the new function.
  if (Timer* running = runningTimer(owner, name)) {
    running->period = toThousandths(period);
    running->call = std::move(call);
  } else {
    timers.push_back({&owner, std::string(name), toThousandths(delay), toThousandths(period), std::move(call)});
  }
}

}  // namespace

void Component::repeat(std::string_view name, float delay, float period, std::function<void()> call) {
  hasTimers_ = true;
  begin(*this, name, delay, period, std::move(call));
}

void Component::after(std::string_view name, float delay, std::function<void()> call) {
  hasTimers_ = true;
  begin(*this, name, delay, 0, std::move(call));
}

void Component::cancel(std::string_view name) {
  if (Timer* timer = runningTimer(*this, name)) timer->ended = true;
}

void Component::cancelTimers() {
  for (Timer& timer : timers)
    if (timer.owner == this) timer.ended = true;
}

void Timers::run() {
  // Timers added by a call have to wait for the next run.
  const size_t count = timers.size();
  for (size_t i = 0; i < count; ++i) {
    Timer& timer = timers[i];
    if (timer.ended || (timer.left -= Clock::scaledTick()) > 0) continue;
    // The overshoot shortens the next period: -300 left and a period of 6000 give 5700. The limit
    // of 0 keeps periods shorter than a tick from piling up calls. A timer without a period ends
    // before its call, so that the call can start a new one with the same name.
    if (timer.period > 0) timer.left = std::max<int64_t>(timer.left + timer.period, 0);
    else timer.ended = true;
    const auto call = timer.call;  // a copy, as the call may start its timer again
    guarded("timer", timer.name, call);
  }
  std::erase_if(timers, [](const Timer& timer) { return timer.ended; });
}

void Timers::reset() { timers.clear(); }
