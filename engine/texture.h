// A picture that code chooses while the game runs, such as a banner, a background or a scrolling pattern.
#pragma once
#include "atlas.h"
#include "hash.h"
#include "tween.h"
#include "widget.h"

class Texture : public Widget {
 public:
  bool load(std::string_view path);    // "Atlas/sprite"; false if it is missing: the old picture stays
  bool loadPng(std::string_view png);  // for downloaded pictures
  void clear();
  bool empty() const { return !picture_; }
  Vec2 designSize() const { return picture_ ? picture_->size() : Vec2(); }

  // The visible part, from the upper left corner, as shares of the picture's size. Beyond 1 the picture repeats.
  Rect part() const { return part_; }
  void setPart(Rect part);

  void draw(Canvas& canvas) const override;
  void read(const Attributes& attributes) override;  // texture="Main/land_act1" tiles="2 1" light="yes"

 private:
  void show(const Picture& picture);

  std::optional<Picture> picture_;
  Hash png_;  // hash of the PNG that is shown
  Rect part_{0, 0, 1, 1};
  bool additive_ = false;
};

// Scrolls its object's texture sideways. The speed is in picture widths per second.
class TextureUVAnimation : public Tween {
 public:
  float minValue = 0, maxValue = 0;  // speed at the start and at the end
  float ScrollSpeed = 0;

  void read(const Attributes& attributes) override;  // from="0.5" to="1"
  void update() override;

 protected:
  void apply(float share) override;
};
