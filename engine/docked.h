// Keeps its object at the same distance from an edge of the screen as in its template, where the screen has 720 x 1280
// units.
#pragma once
#include "component.h"

class Docked : public Component {
 public:
  void read(const Attributes& attributes) override;  // dock="top" or "bottom"; side="left" or "right" for wide screens
  void awake() override { update(); }
  void update() override;

 private:
  enum class Side { middle, left, right };
  bool top_ = true;
  Side side_ = Side::middle;
  Vec2 shift_;
};
