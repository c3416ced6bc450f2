// A line between two points of the world: beams, chain lightning. Its object may stand anywhere.
#pragma once
#include "atlas.h"
#include "widget.h"

class Line : public Widget {
 public:
  Vec2 from() const { return from_; }
  Vec2 to() const { return to_; }
  void set(Vec2 from, Vec2 to);           // in world units
  void setWidth(float start, float end);  // in world units too

  void draw(Canvas& canvas) const override;
  void read(const Attributes& attributes) override;  // sprite="fx_beam" atlas="Effects" start="0.05"
                                                     // end="0.02" color="FFFFFF" last="FFFFFF00" light="yes"

 private:
  std::string atlas_, sprite_;  // lies along the line; none: a plain one
  Vec2 from_, to_;
  float startWidth_ = 0.02f, endWidth_ = 0.02f;
  std::optional<Color> last_;  // the colour at its end
  bool light_ = false;
};
