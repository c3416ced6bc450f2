#include "trigger.h"

#include "tree.h"

namespace {

const Registered<Trigger> registered("Trigger");

std::vector<Ref<Trigger>> triggers;  // in order of creation

struct Box {  // a rotated box: its middle and two half axes
  Vec2 middle, x, y;
};

Box boxOf(const Trigger& trigger) {
  const Transform t = trigger.node().transform();
  const Vec2 half = trigger.size / 2;
  return {t(trigger.middle), {t.a * half.x, t.b * half.x}, {t.c * half.y, t.d * half.y}};
}

float dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }

bool apart(Vec2 axis, const Box& a, const Box& b) {
  // Boxes on a grid often just touch. Rounding errors mustn't decide whether that counts.
  constexpr float rounding = 1.0001f;
  const float reach =
      std::abs(dot(axis, a.x)) + std::abs(dot(axis, a.y)) + std::abs(dot(axis, b.x)) + std::abs(dot(axis, b.y));
  return std::abs(dot(axis, b.middle - a.middle)) > reach * rounding;
}

bool touch(const Box& a, const Box& b) {
  return !apart(a.x, a, b) && !apart(a.y, a, b) && !apart(b.x, a, b) && !apart(b.y, a, b);
}

}  // namespace

void Trigger::read(const Attributes& attributes) {
  size = attributes.pair("size", size);
  middle = attributes.pair("middle", middle);
  tag = attributes.text("tag", tag);
  meets = attributes.text("meets", meets);
}

void Trigger::awake() { triggers.push_back(this); }

void reportContacts() {
  std::erase_if(triggers, [](const Ref<Trigger>& trigger) { return !trigger; });
  const auto active = [](const Ref<Trigger>& trigger) { return trigger && trigger->enabled() && trigger.node().visible(); };
  const auto listens = [&](const Ref<Trigger>& trigger) { return !trigger->meets.empty() && active(trigger); };
  if (std::ranges::none_of(triggers, listens)) return;

  struct Candidate {
    Ref<Trigger> trigger;
    Box box;
  };
  static std::vector<Candidate> candidates;  // static, so that these three keep their memory between ticks
  static std::vector<Node> previous;
  static std::vector<Ref<Trigger>> entered;
  candidates.clear();
  for (const auto& trigger : triggers)
    if (!trigger->tag.empty() && active(trigger)) candidates.push_back({trigger, boxOf(*trigger)});
  const size_t count = triggers.size();  // triggers created meanwhile wait for the next tick
  for (size_t i = 0; i < count; ++i) {
    const Ref<Trigger> listener = triggers[i];
    if (!listener || !listens(listener)) continue;
    const Box box = boxOf(*listener);
    previous.clear();
    std::swap(previous, *listener->touching_);
    entered.clear();
    for (const Candidate& other : candidates) {
      if (other.trigger == listener || !other.trigger || other.trigger->tag != listener->meets || !touch(box, other.box))
        continue;
      listener->touching_->push_back(other.trigger.node());
      if (std::ranges::find(previous, other.trigger.node()) == previous.end()) entered.push_back(other.trigger);
    }
    for (const auto& other : entered)
      if (listener && other && *listener->onEnter)
        guarded("a contact of", listener.node().name(), [&] { (*listener->onEnter)(*other); });
  }
}
