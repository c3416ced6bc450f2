// Lays its children out in cells, in their order.
#pragma once
#include "component.h"

class Grid : public Component {
 public:
  Vec2 cell{100, 100};
  int perLine = 0;           // 0: all in one line
  bool columns = false;      // lines run downwards instead of to the right
  bool keepsHidden = false;  // hidden children keep their cell
  Vec2 pivot{0, 1};          // of the whole, at the object's place: (0, 1) puts the upper left corner there
  bool itself = false;       // lays itself out when its children change

  void reposition();  // at once

  void read(const Attributes& attributes) override;  // cell="w h" per-line columns keeps-hidden pivot itself
  void awake() override { reposition(); }
  void lateUpdate() override;

 private:
  std::vector<Node> cells() const;
  size_t laidOut_ = 0;
};
