// A line between two world positions, such as a beam or chain lightning. The position of its object doesn't matter.
#pragma once
#include "atlas.h"
#include "widget.h"

class Line : public Widget {
 public:
  Vec2 from() const { return from_; }
  Vec2 to() const { return to_; }
  void set(Vec2 from, Vec2 to);           // in world units
  void setWidth(float start, float end);  // in world units

  void draw(Canvas& canvas) const override;
  void read(const Attributes& attributes) override;  // sprite="fx_beam" atlas="Effects" start="0.05"
                                                     // end="0.02" color="FFFFFF" last="FFFFFF00" light="yes"

 private:
  std::string atlas_, sprite_;  // picture along the line; none: a plain line
  Vec2 from_, to_;
  float startWidth_ = 0.02f, endWidth_ = 0.02f;
  std::optional<Color> endColor_;
  bool additive_ = false;
};
