// Clips its object, and everything below it, to a box.
#pragma once
#include "component.h"

class Panel : public Component {
 public:
  Vec2 size{720, 1280};

  Vec2 offset() const { return offset_; }  // middle of the box, in the object's units
  void setOffset(Vec2 offset);
  Rect box() const { return Rect::around(offset_, size); }

  void read(const Attributes& attributes) override;  // clip="w h" offset="x y"

 private:
  Vec2 offset_;
};
