// Boxes that report when they begin to touch: once per contact, and again if the object was reused from a pool.
#pragma once
#include "component.h"

class Trigger : public Component {
 public:
  Vec2 size{30, 30}, middle;  // in the object's units; the box turns with it
  std::string tag;            // what it is for other triggers: "Monster"
  std::string meets;          // tag of the triggers that it reports; empty: none

  NotCopied<std::function<void(Trigger& other)>> onEnter;

  void read(const Attributes& attributes) override;
  void awake() override;
  void onHide() override { touching_->clear(); }

 private:
  friend void reportContacts();
  NotCopied<std::vector<Node>> touching_;
};

void reportContacts();  // for the loop: finds and reports new contacts
