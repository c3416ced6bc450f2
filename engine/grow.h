// Makes room for a long text. When the object's label becomes taller than `room`, its siblings above move up and those below
// move down. Siblings around it, such as the window's background, grow.
#pragma once
#include "component.h"

class Grow : public Component {
 public:
  void read(const Attributes& attributes) override;  // room="150"
  void awake() override;
  void lateUpdate() override;

 private:
  struct Sibling {
    Node node;
    Vec2 place, size;
  };
  float room_ = 0, grown_ = 0;
  std::vector<Sibling> siblings_;
};
