// Makes room for a text. When the label on its object becomes higher than the room that the template left it,
// what lies above it moves up, what lies below moves down, and what lies around it, such as the window,
// grows.
#pragma once
#include "component.h"

class Grow : public Component {
 public:
  void read(const Attributes& attributes) override;  // room="150"
  void awake() override;
  void lateUpdate() override;

 private:
  struct Beside {
    Node node;
    Vec2 place, size;
  };
  float room_ = 0, grown_ = 0;
  std::vector<Beside> beside_;
};
