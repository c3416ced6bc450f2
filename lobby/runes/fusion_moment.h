// Runes flow together on a dial whose lit lamps are the odds. A light runs round, and where it stops it is decided.
#pragma once
#include "runes.h"
#include "ui/rewards.h"

namespace ProcessButton {

struct Outcome {
  const char* title;  // the key of what was done
  std::vector<RuneKind> used;
  float chance = 0;  // in percent
  RuneKind made;     // none: it has failed
  Goods comfort;     // what came instead
};
void showFusion(const Outcome& outcome);

}  // namespace ProcessButton
