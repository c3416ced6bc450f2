/*
 * Reads and mixes colours, and builds, chains and inverts 2D transforms. A rotation takes its sine
 * and cosine from directionOf(), so it uses the same numbers as a direction of that angle. Nothing
 * here keeps state.
 */
#include "geometry.h"

Color parseColor(std::string_view hex) {
  if (hex.starts_with('#')) hex.remove_prefix(1);
  uint32_t value = 0;
  const auto end = hex.data() + hex.size();
  const auto [stop, error] = std::from_chars(hex.data(), end, value, 16);
  if (error != std::errc() || stop != end || (hex.size() != 6 && hex.size() != 8))
    throw std::runtime_error("not a colour: " + std::string(hex));
  // Six digits mean opaque: FFC93A becomes FFC93AFF.
  if (hex.size() == 6) value = value << 8 | 0xFF;
  return {uint8_t(value >> 24), uint8_t(value >> 16), uint8_t(value >> 8), uint8_t(value)};
}

Color mix(Color a, Color b, float t) {
  // Clamping keeps the result within a byte for a `t` outside 0 to 1, and adding 0.5 rounds it.
  const auto channel = [t](uint8_t x, uint8_t y) {
    return uint8_t(std::clamp(mix(float(x), float(y), t), 0.f, 255.f) + 0.5f);
  };
  return {channel(a.r, b.r), channel(a.g, b.g), channel(a.b, b.b), channel(a.a, b.a)};
}

// Computes sine and cosine itself: the last digits of the C library's results differ between machines, but both players'
// battles must have the same collisions.
Vec2 directionOf(float degrees) {
  // Only the rest after the nearest quarter turn, at most 45 degrees either way, goes into the
  // series, so few terms suffice. 100 degrees is one quarter and 10 degrees.
  const double quarter = std::round(double(degrees) / 90), x = (double(degrees) - quarter * 90) * (M_PI / 180), y = x * x;
  const float sin = float(x * (1 - y / 6 * (1 - y / 20 * (1 - y / 42 * (1 - y / 72 * (1 - y / 110))))));
  const float cos = float(1 - y / 2 * (1 - y / 12 * (1 - y / 30 * (1 - y / 56 * (1 - y / 90)))));
  // The mask also works for negative angles: -90 is quarter -1, which gives 3 and points down.
  switch (int64_t(quarter) & 3) {
    case 1: return {-sin, cos};
    case 2: return {-cos, -sin};
    case 3: return {sin, -cos};
    default: return {cos, sin};
  }
}

Transform Transform::rotated(Vec2 position, float degrees, Vec2 scale) {
  const auto [cos, sin] = directionOf(degrees);
  return {cos * scale.x, sin * scale.x, -sin * scale.y, cos * scale.y, position.x, position.y};
}

Transform Transform::operator*(const Transform& in) const {
  return {a * in.a + c * in.b, b * in.a + d * in.b,        a * in.c + c * in.d,
          b * in.c + d * in.d, a * in.tx + c * in.ty + tx, b * in.tx + d * in.ty + ty};
}

Transform Transform::inverse() const {
  const float area = a * d - b * c;
  if (area == 0) return {};
  const float ia = d / area, ib = -b / area, ic = -c / area, id = a / area;
  // Takes the offset back: for scale 2 and tx 10, `ia` is 0.5 and the new tx is -5.
  return {ia, ib, ic, id, -(ia * tx + ic * ty), -(ib * tx + id * ty)};
}
