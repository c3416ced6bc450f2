// State that resets itself, so that no battle and no player sees values from an earlier one:
//
//   PerLogin<int> shownTab{1};     shownTab = 2;         // numbers, flags and texts work like plain variables
//   PerBattle<State> s;            s->openTab = 2;
//
// Use plain globals only for handles, which reset themselves, and for command-line options.
#pragma once

enum class Lifetime { battle, login, run };  // when one ends, the shorter ones before it end, too

void resetState(Lifetime ends);
void onReset(Lifetime lifetime, std::function<void()> reset);

template <class T, Lifetime lifetime>
class ResettingValue {
 public:
  ResettingValue() {
    onReset(lifetime, [this] { value_ = T(); });
  }
  ResettingValue(T first) : value_(first) {
    onReset(lifetime, [this, first = std::move(first)] { value_ = first; });
  }
  ResettingValue(const ResettingValue&) = delete;
  T& operator=(T value) { return value_ = std::move(value); }
  operator T&() { return value_; }
  T* operator->() { return &value_; }
  T& operator*() { return value_; }

 private:
  T value_{};
};

template <class T>
using PerBattle = ResettingValue<T, Lifetime::battle>;  // the small battle in the lobby counts, too
template <class T>
using PerLogin = ResettingValue<T, Lifetime::login>;  // from one title screen to the next
template <class T>
using PerRun = ResettingValue<T, Lifetime::run>;  // only tests have more than one run
