#include "count_up.h"

#include "engine/clock.h"
#include "engine/state.h"
#include "ui/loaders.h"

namespace GameManager {
namespace {

constexpr float duration = 2, mostPatience = 5;  // seconds

struct Counter {
  std::optional<int64_t> shown;
  RoutineRef counting;
};
struct State {
  std::array<Counter, 4> counters;
  bool waits = false, ends = false;
};
PerLogin<State> s;

Counter& counterOf(Counted goods) { return s->counters[size_t(goods)]; }

void show(Counted goods, Node label, int64_t amount, const std::string& behind) {
  counterOf(goods).shown = amount;
  label.text(std::to_string(amount) + behind);
}

Routine countUp(Counted goods, Node label, int64_t from, int64_t to, std::string behind) {
  for (float waited = 0, counted = 0; counted < duration && !s->ends; co_await NextTick()) {
    if (!label) co_return;
    if (s->waits && (waited += Clock::tickSeconds) < mostPatience) continue;
    s->waits = false;
    counted += Clock::tickSeconds;
    show(goods, label, from + int64_t(double(to - from) * std::min(counted / duration, 1.f)), behind);
  }
  show(goods, label, to, behind);
}

}  // namespace

void UILabelCountUp_Update(Counted goods, Node label, int64_t target, const std::string& behind) {
  if (!label.visible()) return;  // what the player has not seen yet counts up later
  Counter& counter = counterOf(goods);
  counter.counting.stop();
  const int64_t from = counter.shown.value_or(target);
  show(goods, label, std::min(from, target), behind);  // less is no reason to wait
  if (from >= target) return;
  s->ends = false;
  counter.counting = UIManager::instance->start(countUp(goods, label, from, target, behind));
}

void SetCountUpUpdate(bool isContinue) {
  s->waits = isContinue;
  s->ends = !isContinue;
}

void countOn() { s->waits = false; }

}  // namespace GameManager
