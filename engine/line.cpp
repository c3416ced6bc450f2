/*
 * Stores its ends and widths in world units and converts them only in draw(), so changes through
 * set() and setWidth() just request a redraw.
 */
#include "line.h"

#include "canvas.h"
#include "tree.h"

namespace {
const Registered<Line> registered("Line");
}

void Line::set(Vec2 from, Vec2 to) {
  if (from == from_ && to == to_) return;
  from_ = from;
  to_ = to;
  needsRedraw = true;
}

void Line::setWidth(float start, float end) {
  startWidth_ = start;
  endWidth_ = end;
  needsRedraw = true;
}

void Line::draw(Canvas& canvas) const {
  canvas.useScreenUnits();
  canvas.setAdditive(additive_);
  constexpr float u = unitsPerWorld;
  // Without an end colour of its own, the line has color() at both ends.
  canvas.drawLine(Atlases::find(atlas_, sprite_), from_ * u, to_ * u, startWidth_ * u, endWidth_ * u, color(),
                  endColor_.value_or(color()));
}

void Line::read(const Attributes& a) {
  Widget::read(a);
  atlas_ = a.text("atlas", atlas_);
  sprite_ = a.text("sprite", sprite_);
  startWidth_ = a.number("start", startWidth_);
  // Falls back to the start width just read, so the order matters: start="0.05" alone makes both
  // ends 0.05.
  endWidth_ = a.number("end", startWidth_);
  if (a.has("last")) endColor_ = a.color("last");
  additive_ = a.flag("light", additive_);
}
