/*
 * Moves an object by the distance between an edge of the visible area and the same edge of a 720 x
 * 1280 screen, whenever update() runs.
 */
#include "docked.h"

#include "display.h"

namespace {
const Registered<Docked> registered("Docked");
}

void Docked::read(const Attributes& attributes) {
  top_ = attributes.oneOf("dock", {"top", "bottom"}, 0) == 0;
  side_ = attributes.oneOf("side", {"middle", "left", "right"}, Side::middle);
}

void Docked::update() {
  constexpr Vec2 edge{360, 640};
  const Rect safe = Display::safeArea();
  const auto around = node().parent().get<Docked>();  // has already moved this object
  Vec2 shift{0, top_ ? safe.y + safe.h - edge.y : safe.y + edge.y};
  if (side_ == Side::left) shift.x = safe.x + edge.x;
  if (side_ == Side::right) shift.x = safe.x + safe.w - edge.x;
  if (around) shift -= around->shift_;
  // Moves only by the difference from the last shift, so repeated updates don't add up and
  // position changes made elsewhere survive.
  const Vec2 before = std::exchange(shift_, shift);
  if (shift_ != before) node().place(node().position() + shift_ - before);
}
