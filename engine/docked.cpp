#include "docked.h"

#include "display.h"

namespace {
const Registered<Docked> registered("Docked");
}

void Docked::read(const Attributes& attributes) { top_ = attributes.oneOf("dock", {"top", "bottom"}, 0) == 0; }

void Docked::update() {
  constexpr float edge = 640;
  const Rect safe = Display::safeArea();
  const float before = std::exchange(shift_, top_ ? safe.y + safe.h - edge : safe.y + edge);
  if (shift_ != before) node().place(node().position() + Vec2{0, shift_ - before});
}
