// Engine internals: the running routines and timers.
#pragma once
#include "tree.h"

class Routines {
 public:
  static RoutineRef start(Component* owner, const std::shared_ptr<routine_detail::State>& state);
  static void stopAllOf(const Component& owner);
  static void run();  // each one at most once a tick, in order of starting
  static void reset();

 private:
  static void resume(const std::shared_ptr<routine_detail::State>& state);
  static void end(routine_detail::State& state);
  friend bool routine_detail::await(routine_detail::State&, const std::shared_ptr<routine_detail::State>&);
  friend class RoutineRef;
};

class Timers {
 public:
  static void run();
  static void reset();
};
