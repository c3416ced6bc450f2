/*
 * Compares the label's height with the room at each lateUpdate() and places the siblings from the
 * positions and sizes that awake() recorded, so repeated changes don't add up.
 */
#include "grow.h"

#include "widget.h"

namespace {
const Registered<Grow> registered("Grow");
}

void Grow::read(const Attributes& attributes) { room_ = attributes.number("room", room_); }

void Grow::awake() {
  for (const Node other : node().parent().children())
    if (other != node()) {
      const auto widget = other.get<Widget>();
      siblings_.push_back({other, other.position(), widget ? widget->size() : Vec2()});
    }
}

void Grow::lateUpdate() {
  const auto text = node().get<Widget>();
  const float extra = text ? std::max(text->size().y - room_, 0.f) : 0;
  // Without a widget, `extra` matches the initial 0 and `text` isn't used.
  if (std::exchange(grown_, extra) == extra) return;
  const float up = extra * (1 - text->pivot().y), down = extra - up;
  const float middle = node().position().y + room_ * (0.5f - text->pivot().y);
  for (const Sibling& other : siblings_) {
    const float away = other.place.y - middle;
    const bool around = std::abs(away) < other.size.y / 2;
    if (around) other.node.get<Widget>()->resize(other.size + Vec2{0, extra});
    // With up 20 and down 40, a sibling around grows by 60 and its middle sinks by 10, so its top
    // rises by 20.
    other.node.place(other.place + Vec2{0, around ? (up - down) / 2 : away > 0 ? up : -down});
  }
}
