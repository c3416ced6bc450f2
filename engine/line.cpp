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
  pictureChanged = true;
}

void Line::setWidth(float start, float end) {
  startWidth_ = start;
  endWidth_ = end;
  pictureChanged = true;
}

void Line::draw(Canvas& canvas) const {
  canvas.onScreen();
  canvas.addLight(light_);
  constexpr float u = unitsPerWorld;
  canvas.line(Atlases::find(atlas_, sprite_), from_ * u, to_ * u, startWidth_ * u, endWidth_ * u, color(),
              last_.value_or(color()));
}

void Line::read(const Attributes& a) {
  Widget::read(a);
  atlas_ = a.text("atlas", atlas_);
  sprite_ = a.text("sprite", sprite_);
  startWidth_ = a.number("start", startWidth_);
  endWidth_ = a.number("end", startWidth_);
  if (a.has("last")) last_ = a.color("last");
  light_ = a.flag("light", light_);
}
