// Lays its children out in cells, in their order.
#pragma once
#include "component.h"

class Grid : public Component {
 public:
  Vec2 cell{100, 100};
  int perLine = 0;           // 0: all in one line
  bool columns = false;      // lines run downwards instead of to the right
  bool keepsHidden = false;  // hidden children keep their cell
  Vec2 pivot{0, 1};          // the point of the whole grid at the object's position; (0, 1) is its upper left corner

  void reposition();  // call it after children have been added, removed, shown or hidden

  void read(const Attributes& attributes) override;  // cell="w h" per-line columns keeps-hidden pivot
  void awake() override { reposition(); }

 private:
  std::vector<Node> cells() const;
};
