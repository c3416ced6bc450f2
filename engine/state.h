// State of a feature that starts afresh with every scene, or that lives as long as the program. Tests reset
// both.
//
//   PerScene<State> s;      s->openTab = 2;
#pragma once

enum class Lifetime { scene, run };

void resetState(Lifetime lifetime);  // run: both
void onReset(Lifetime lifetime, std::function<void()> reset);

template <class T, Lifetime lifetime>
class Kept {
 public:
  Kept() {
    onReset(lifetime, [this] { value_ = T(); });
  }
  Kept(const Kept&) = delete;
  T* operator->() { return &value_; }
  T& operator*() { return value_; }

 private:
  T value_{};
};

template <class T>
using PerScene = Kept<T, Lifetime::scene>;
template <class T>
using PerRun = Kept<T, Lifetime::run>;
