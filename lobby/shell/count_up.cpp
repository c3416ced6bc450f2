#include "count_up.h"

#include "act_map.h"
#include "battle/frame/loading_gauge.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/state.h"
#include "ui/loaders.h"
#include "ui/screens.h"
#include "ui/windows.h"

namespace GameManager {
namespace {

constexpr float countUpTime = 2, timePerStepDown = 0.03f, maxWait = 5;  // seconds

struct Counter {
  std::optional<int64_t> shown;
  RoutineRef counting;
};
struct State {
  std::array<Counter, 4> counters;
  bool isPaused = false, isSkipped = false;
};
PerLogin<State> s;

Counter& counterOf(Counted goods) { return s->counters[size_t(goods)]; }

struct Display {
  Counted goods;
  Node label;
  std::string suffix;
  std::function<void(int64_t)> onChange;

  void show(int64_t amount) const {
    counterOf(goods).shown = amount;
    label.text(toText(amount, "N0") + suffix);
    if (onChange) onChange(amount);
  }
};

bool isBlocked() {
  return ProcessButton::windowIsOpen() || (isNewActPending && ProcessButton::curUIState == ProcessButton::UI_STATE::lobby);
}

Routine countUp(Display display, int64_t from, int64_t to) {
  const float duration = to > from ? countUpTime : timePerStepDown * float(from - to);
  for (float waited = 0, counted = 0; counted < duration && !s->isSkipped; co_await NextTick()) {
    if (!display.label) co_return;
    if (ProcessButton::LoadingObj) continue;  // the loading screen covers it
    if (s->isPaused) {
      if (!isBlocked() && (waited += Clock::tickSeconds) >= maxWait) SetCountUpUpdate(false);
      continue;
    }
    counted += Clock::tickSeconds;
    display.show(from + int64_t(double(to - from) * std::min(counted / duration, 1.f)));
  }
  if (display.label) display.show(to);
}

}  // namespace

void UILabelCountUp_Update(Counted goods, Node label, int64_t target, const std::string& suffix,
                           std::function<void(int64_t)> onChange) {
  if (!label.visible()) return;  // hidden amounts count up once the player sees them
  Counter& counter = counterOf(goods);
  counter.counting.stop();
  int64_t from = counter.shown.value_or(target);
  if (from > target && goods != Counted::trophies) from = target;  // a lower amount is shown at once, except for trophies
  const Display display{goods, label, suffix, std::move(onChange)};
  display.show(from);
  if (from == target) return;
  s->isSkipped = false;
  counter.counting = UIManager::instance->start(countUp(display, from, target));
}

void SetCountUpUpdate(bool isContinue) {
  s->isPaused = isContinue;
  s->isSkipped = !isContinue;
}

void resumeCounters() { s->isPaused = false; }

bool isCounting() {
  return !s->isPaused && std::ranges::any_of(s->counters, [](const Counter& counter) { return counter.counting.running(); });
}

}  // namespace GameManager
