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
  bool itself = false;       // calls reposition() when the number of cells changes

  void reposition();  // updates the layout now

  void read(const Attributes& attributes) override;  // cell="w h" per-line columns keeps-hidden pivot itself
  void awake() override { reposition(); }
  void lateUpdate() override;

 private:
  std::vector<Node> cells() const;
  size_t laidOut_ = 0;
};
