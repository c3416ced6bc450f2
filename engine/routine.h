// Timed routines: functions that can wait.
//
//   Routine Battle::nextRound(Node banner, float pause) {
//     co_await Seconds(pause);
//     banner.show();
//   }
//   RoutineRef r = start(nextRound(banner, 1.5f));   // runs at once up to the first wait
//
// A routine's parameters are values and handles, never references. A routine is never a lambda with captures. To undo
// something even if the routine is stopped, put an OnScopeExit object inside it: OnScopeExit busy(...).
#pragma once

struct Seconds {
  float seconds;
};  // game time: stops while the game is paused
struct RealSeconds {
  float seconds;
};
struct NextTick {};
struct Until {
  std::function<bool()> test;
};  // tested once a tick; no wait if it is already true

class Component;

namespace routine_detail {

enum class Wait { tick, game, real, test, routine };

struct State {
  std::coroutine_handle<> frame;
  Component* owner = nullptr;
  Wait wait = Wait::tick;
  int64_t left = 0;  // thousandths of a tick
  std::function<bool()> test;
  std::vector<std::weak_ptr<State>> waiting;  // routines that wait for this one to end
  uint64_t lastRunTick = 0;                   // the tick in which it last ran
  bool started = false, running = false, stopped = false, ended = false;

  ~State() {
    if (frame) frame.destroy();
  }
};

bool await(State& waiting, const std::shared_ptr<State>& awaited);  // false if `awaited` has already ended

struct Pause {
  bool go;
  bool await_ready() const noexcept { return go; }
  void await_suspend(std::coroutine_handle<>) const noexcept {}
  void await_resume() const noexcept {}
};

}  // namespace routine_detail

// A handle to a started routine. Stopping a routine that has ended does nothing. If a routine stops itself, it ends at its
// next wait.
class RoutineRef {
 public:
  RoutineRef() = default;
  bool running() const;
  void stop() const;

 private:
  friend class Routine;
  friend class Routines;
  explicit RoutineRef(const std::shared_ptr<routine_detail::State>& state) : state_(state) {}
  std::weak_ptr<routine_detail::State> state_;
};

// A routine that hasn't been started yet.
class Routine {
 public:
  class promise_type {
    using Wait = routine_detail::Wait;
    using Pause = routine_detail::Pause;

   public:
    Routine get_return_object() {
      auto state = std::make_shared<routine_detail::State>();
      state->frame = std::coroutine_handle<promise_type>::from_promise(*this);
      state_ = state.get();
      return Routine(std::move(state));
    }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception();

    Pause await_transform(Seconds wait) { return pause(Wait::game, wait.seconds); }
    Pause await_transform(RealSeconds wait) { return pause(Wait::real, wait.seconds); }
    Pause await_transform(NextTick) { return pause(Wait::tick, 0); }
    Pause await_transform(Until until) {
      if (!state_->stopped && until.test()) return {true};
      state_->test = std::move(until.test);
      return pause(Wait::test, 0);
    }
    Pause await_transform(const Routine& other) { return await(other.state_); }
    Pause await_transform(const RoutineRef& other) { return await(other.state_.lock()); }

   private:
    Pause pause(Wait wait, float seconds) {
      state_->wait = wait;
      state_->left = std::llround(std::clamp(double(seconds), 0.0, 1e9) * 60000);
      return {false};
    }
    Pause await(const std::shared_ptr<routine_detail::State>& other) {
      if (!state_->stopped && !routine_detail::await(*state_, other)) return {true};
      return pause(Wait::routine, 0);
    }

    routine_detail::State* state_ = nullptr;  // owns the coroutine frame that contains this promise
  };

  Routine() = default;
  explicit operator bool() const { return state_ != nullptr; }

 private:
  friend class Component;
  friend class Routines;
  explicit Routine(std::shared_ptr<routine_detail::State> state) : state_(std::move(state)) {}
  std::shared_ptr<routine_detail::State> state_;
};

// Runs `undo` when its scope ends, also when the surrounding routine is stopped.
class OnScopeExit {
 public:
  explicit OnScopeExit(std::function<void()> undo) : undo_(std::move(undo)) {}
  OnScopeExit(const OnScopeExit&) = delete;
  ~OnScopeExit() { undo_(); }

 private:
  std::function<void()> undo_;
};
