// Keeps its object at an edge of the screen: there it stands as its template shows it on a screen of 720 x 1280.
#pragma once
#include "component.h"

class Docked : public Component {
 public:
  void read(const Attributes& attributes) override;  // dock="top" or "bottom"
  void awake() override { update(); }
  void update() override;

 private:
  bool top_ = true;
  float shift_ = 0;
};
