#include "docked.h"

#include "display.h"

namespace {
const Registered<Docked> registered("Docked");
}

void Docked::read(const Attributes& attributes) { top_ = attributes.oneOf("dock", {"top", "bottom"}, 0) == 0; }

void Docked::update() {
  constexpr float edge = 640;
  const Rect safe = Display::safeArea();
  const auto around = node().parent().get<Docked>();  // has moved it already
  const float before =
      std::exchange(shift_, (top_ ? safe.y + safe.h - edge : safe.y + edge) - (around ? around->shift_ : 0));
  if (shift_ != before) node().place(node().position() + Vec2{0, shift_ - before});
}
