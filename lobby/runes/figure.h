// A figure that counts to what it has become. "UpArrow" and "DownArrow" beside it tell which way.
#pragma once
#include "engine/node.h"
#include "engine/routine.h"

namespace ProcessButton {

class Figure {
 public:
  void show(Node label, float value, const char* format, float seconds);

 private:
  RoutineRef counting_;
};

}  // namespace ProcessButton
