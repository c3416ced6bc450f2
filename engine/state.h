// State that starts afresh by itself, so that no battle and no player finds what an earlier one left:
//
//   PerLogin<int> shownTab{1};     shownTab = 2;         // numbers, flags and texts read like plain ones
//   PerBattle<State> s;            s->openTab = 2;
//
// Plain globals are for handles, which die by themselves, and for what the command line sets.
#pragma once

enum class Lifetime { battle, login, run };  // each ends with the longer ones

void resetState(Lifetime ends);
void onReset(Lifetime lifetime, std::function<void()> reset);

template <class T, Lifetime lifetime>
class Kept {
 public:
  Kept() {
    onReset(lifetime, [this] { value_ = T(); });
  }
  Kept(T first) : value_(first) {
    onReset(lifetime, [this, first = std::move(first)] { value_ = first; });
  }
  Kept(const Kept&) = delete;
  T& operator=(T value) { return value_ = std::move(value); }
  operator T&() { return value_; }
  T* operator->() { return &value_; }
  T& operator*() { return value_; }

 private:
  T value_{};
};

template <class T>
using PerBattle = Kept<T, Lifetime::battle>;  // the lobby's little one counts as well
template <class T>
using PerLogin = Kept<T, Lifetime::login>;  // from the title to the title
template <class T>
using PerRun = Kept<T, Lifetime::run>;  // only tests begin several
