// Boxes that notice when they begin to touch: once per entry, also again after the object was taken from a
// pool.
#pragma once
#include "component.h"

class Trigger : public Component {
 public:
  Vec2 size{30, 30}, middle;  // in the object's units; the box turns with it
  std::string tag;            // what it is for the others: "Monster"
  std::string meets;          // the tag it listens for; empty: it is only met

  Own<std::function<void(Trigger& other)>> onEnter;

  void read(const Attributes& attributes) override;
  void awake() override;
  void onHide() override { touching_->clear(); }

 private:
  friend void contacts();
  Own<std::vector<Node>> touching_;
};

void contacts();  // the loop's: finds and reports new contacts
