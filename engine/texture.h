// A picture that code chooses while the game runs: banners, backgrounds, patterns that scroll.
#pragma once
#include "atlas.h"
#include "hash.h"
#include "tween.h"
#include "widget.h"

class Texture : public Widget {
 public:
  bool load(std::string_view path);    // "Atlas/sprite"; false: there is none, and the old picture stays
  bool loadPng(std::string_view png);  // a downloaded one
  void clear();
  bool empty() const { return !picture_; }
  Vec2 designSize() const { return picture_ ? picture_->size() : Vec2(); }

  // What is seen of it, as shares from its upper left corner; beyond 1 it repeats.
  Rect part() const { return part_; }
  void setPart(Rect part);

  void draw(Canvas& canvas) const override;
  void read(const Attributes& attributes) override;  // texture="Main/land_act1" tiles="2 1" light="yes"

 private:
  void show(const Picture& picture);

  std::optional<Picture> picture_;
  Hash png_;  // that it was read from
  Rect part_{0, 0, 1, 1};
  bool light_ = false;
};

// Scrolls the texture of its object sideways, by so many pictures a second.
class TextureUVAnimation : public Tween {
 public:
  float minValue = 0, maxValue = 0;  // of the speed, from the beginning to the end
  float ScrollSpeed = 0;

  void read(const Attributes& attributes) override;  // from="0.5" to="1"
  void update() override;

 protected:
  void apply(float share) override;
};
