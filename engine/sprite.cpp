#include "sprite.h"

#include "canvas.h"
#include "tree.h"

namespace {

const Registered<Sprite> registered("Sprite");

template <class T>
void change(T& member, const T& value) {
  if (member == value) return;
  member = value;
  needsRedraw = true;
}

// The part of a box that is filled.
Rect filled(const Rect& box, Sprite::FillDirection way, float share) {
  const float w = box.w * share, h = box.h * share;
  switch (way) {
    case Sprite::FillDirection::right: return {box.x, box.y, w, box.h};
    case Sprite::FillDirection::left: return {box.x + box.w - w, box.y, w, box.h};
    case Sprite::FillDirection::up: return {box.x, box.y, box.w, h};
    case Sprite::FillDirection::down: return {box.x, box.y + box.h - h, box.w, h};
  }
  return box;
}

}  // namespace

void Sprite::setSprite(std::string_view sprite) { setSprite(atlas_, sprite); }

void Sprite::setSprite(std::string_view atlas, std::string_view sprite) {
  if (sprite == sprite_ && atlas == atlas_) return;
  atlas_ = atlas;
  sprite_ = sprite;
  version_ = 0;
  needsRedraw = true;
}

const Picture* Sprite::picture() const {
  if (version_ != Atlases::version) {
    picture_ = Atlases::find(atlas_, sprite_);
    version_ = Atlases::version;
  }
  return picture_;
}

void Sprite::setFill(float share) { change(fill_, share >= 0 ? std::min(share, 1.f) : 0); }
void Sprite::setMode(Mode mode) { change(mode_, mode); }
void Sprite::setBottomColor(std::optional<Color> color) { change(bottom_, color); }
void Sprite::setAdditive(bool on) { change(additive_, on); }

void Sprite::flip(bool horizontally, bool vertically) {
  change(flipX_, horizontally);
  change(flipY_, vertically);
}

void Sprite::draw(Canvas& canvas) const {
  const Picture* shown = picture();
  if (!shown || fill_ == 0) return;
  Rect where = box();
  std::optional<Canvas::Crop> crop;
  if (fill_ < 1) crop.emplace(canvas, filled(where, way_, fill_));
  if (flipX_) where = {where.x + where.w, where.y, -where.w, where.h};
  if (flipY_) where = {where.x, where.y + where.h, where.w, -where.h};
  const Shade shade(color(), bottom_.value_or(color()));
  canvas.setAdditive(additive_);
  if (mode_ == Mode::tiled)
    canvas.drawTiled(*shown, {0, 0, size().x / shown->size().x, size().y / shown->size().y}, where, shade);
  else if (mode_ == Mode::sliced && shown->slices != Slices()) canvas.drawSliced(*shown, where, shade);
  else canvas.drawPicture(*shown, where, shade);
}

void Sprite::read(const Attributes& a) {
  Widget::read(a);
  setSprite(a.text("atlas", atlas_), a.text("sprite", sprite_));
  mode_ = a.oneOf("mode", {"simple", "sliced", "tiled"}, mode_);
  way_ = a.oneOf("way", {"right", "left", "up", "down"}, way_);
  setFill(a.number("fill", fill_));
  const std::string_view flip = a.text("flip");
  flipX_ = flip.find('x') != std::string_view::npos;
  flipY_ = flip.find('y') != std::string_view::npos;
  if (a.has("lower")) bottom_ = a.color("lower");
  additive_ = a.flag("light", additive_);
  if (!sprite_.empty()) resize(a.size(designSize()));
}
