/*
 * Shows a picture from an atlas or from PNG data, and scrolls it if wanted. Both sources end in
 * show(), which asks for a redraw only when the picture differs. The animation moves the visible
 * part of the Texture on its own node, and does nothing without one.
 */
#include "texture.h"

#include "canvas.h"
#include "clock.h"
#include "tree.h"

namespace {

const Registered<Texture> registered("Texture");
const Registered<TextureUVAnimation> animation("TextureUVAnimation");

}  // namespace

bool Texture::load(std::string_view path) {
  const size_t slash = path.rfind('/');
  const bool atlas = slash != std::string_view::npos;
  // The last slash divides the path: "A/B/c" looks for "c" in "A/B".
  const Picture* found = Atlases::findOptional(atlas ? path.substr(0, slash) : "", atlas ? path.substr(slash + 1) : path);
  if (found) show(*found);
  return found;
}

bool Texture::loadPng(std::string_view png) {
  const Hash hash = Hash::of(png);
  // The same bytes as last time need no second decoding.
  if (hash == png_) return true;
  try {
    show(readPng(png));
    // Set after show(), which clears the hash when it takes a new picture.
    png_ = hash;
    return true;
  } catch (const std::runtime_error& error) {
    logs::warning(error.what());
    return false;
  }
}

void Texture::clear() {
  picture_.reset();
  png_ = {};
  needsRedraw = true;
}

void Texture::show(const Picture& picture) {
  if (picture_ && picture_->texturePositions == picture.texturePositions) return;
  picture_ = picture;
  png_ = {};
  needsRedraw = true;
}

void Texture::setPart(Rect part) {
  if (part == part_) return;
  part_ = part;
  needsRedraw = true;
}

void Texture::draw(Canvas& canvas) const {
  canvas.setAdditive(additive_);
  if (picture_) canvas.drawTiled(*picture_, part_, box(), color());
}

void Texture::read(const Attributes& a) {
  Widget::read(a);
  const std::string_view path = a.text("texture");
  if (!path.empty() && !load(path)) throw std::runtime_error("there is no texture \"" + std::string(path) + "\"");
  // Only now is the new picture's size known, which serves as the default.
  if (!path.empty()) resize(a.size(designSize()));
  const Vec2 tiles = a.pair("tiles", {1, 1});
  setPart({0, 0, tiles.x, tiles.y});
  additive_ = a.flag("light", additive_);
}

void TextureUVAnimation::read(const Attributes& a) {
  Tween::read(a);
  minValue = a.number("from", minValue);
  maxValue = a.number("to", maxValue);
}

void TextureUVAnimation::apply(float share) { ScrollSpeed = mix(minValue, maxValue, share); }

void TextureUVAnimation::update() {
  Tween::update();
  const auto texture = node().get<Texture>();
  if (!texture) return;
  Rect part = texture->part();
  part.x += ScrollSpeed * (scaled ? Clock::delta() : Clock::tickSeconds);
  // Keeps the position from 0 up to 1: 1.25 becomes 0.25, and -0.25 becomes 0.75. As the picture
  // repeats, the jump can't be seen.
  part.x -= std::floor(part.x);
  texture->setPart(part);
}
