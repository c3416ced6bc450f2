// Keeps its object at an edge of the screen: there it stands as its template shows it on a screen of 720 x 1280.
#pragma once
#include "component.h"

class Docked : public Component {
 public:
  void read(const Attributes& attributes) override;  // dock="top" or "bottom"; side="left" or "right" on wide screens, too
  void awake() override { update(); }
  void update() override;

 private:
  enum class Side { middle, left, right };
  bool top_ = true;
  Side side_ = Side::middle;
  Vec2 shift_;
};
