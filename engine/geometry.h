// Points, boxes, colours and 2D transforms. One unit is one pixel on a screen of 720 x 1280. The middle is (0, 0), and y
// grows upwards.
#pragma once

constexpr float unitsPerWorld = 640;  // the screen is 2 world units high; game rules use world units

struct Vec2 {
  float x = 0, y = 0;

  bool operator==(const Vec2&) const = default;
  Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
  Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
  Vec2 operator-() const { return {-x, -y}; }
  Vec2 operator*(float f) const { return {x * f, y * f}; }
  Vec2 operator/(float f) const { return {x / f, y / f}; }
  Vec2& operator+=(Vec2 o) { return *this = *this + o; }
  Vec2& operator-=(Vec2 o) { return *this = *this - o; }
  float length() const { return std::sqrt(x * x + y * y); }
  Vec2 direction() const {
    const float l = length();
    return l > 0 ? *this / l : Vec2{};
  }
};

Vec2 directionOf(float degrees);  // a vector of length 1; 90 is up
inline float distance(Vec2 a, Vec2 b) { return (a - b).length(); }
inline float mix(float a, float b, float t) { return a + (b - a) * t; }
inline Vec2 mix(Vec2 a, Vec2 b, float t) { return {mix(a.x, b.x, t), mix(a.y, b.y, t)}; }

struct Rect {  // (x, y) is the lower left corner
  float x = 0, y = 0, w = 0, h = 0;

  bool operator==(const Rect&) const = default;
  bool contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < x + w && p.y < y + h; }
  bool overlaps(const Rect& o) const { return x < o.x + o.w && o.x < x + w && y < o.y + o.h && o.y < y + h; }
  Vec2 middle() const { return {x + w / 2, y + h / 2}; }
  static Rect around(Vec2 middle, Vec2 size) { return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y}; }
};

struct Color {
  uint8_t r = 255, g = 255, b = 255, a = 255;

  bool operator==(const Color&) const = default;
  Color withAlpha(float alpha) const { return {r, g, b, uint8_t(std::clamp(alpha, 0.f, 1.f) * 255 + 0.5f)}; }
};

Color parseColor(std::string_view hex);  // "FFC93A" or "#FFC93A80"; throws on anything else
Color mix(Color a, Color b, float t);

struct Transform {  // x' = a x + c y + tx, y' = b x + d y + ty
  float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

  static Transform of(Vec2 position, float degrees, Vec2 scale) {
    return degrees == 0 ? Transform{scale.x, 0, 0, scale.y, position.x, position.y} : rotated(position, degrees, scale);
  }
  Transform operator*(const Transform& inner) const;  // applies `inner` first
  Vec2 operator()(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
  Transform inverse() const;  // the identity if there is no inverse

 private:
  static Transform rotated(Vec2 position, float degrees, Vec2 scale);
};
