// Shows how a fusion turns out: a light circles a dial and stops at a lit lamp for success, at a dark one for failure.
// The share of lit lamps is the chance of success.
#pragma once
#include "runes.h"
#include "ui/rewards.h"

namespace ProcessButton {

struct Outcome {
  const char* title;  // text key
  std::vector<RuneKind> used;
  float chance = 0;   // in percent
  RuneKind made;      // none after a failure
  Goods consolation;  // a small prize after a failure
};
void showFusion(const Outcome& outcome);

}  // namespace ProcessButton
