// A number on the screen that counts up or down to its new value. "UpArrow" and "DownArrow" beside it show the direction.
#pragma once
#include "engine/node.h"
#include "engine/routine.h"

namespace ProcessButton {

class AnimatedNumber {
 public:
  void show(Node label, float value, const char* format, float seconds);

 private:
  RoutineRef animation_;
};

}  // namespace ProcessButton
