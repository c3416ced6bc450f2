// What players do with their runes, as requests number it.
#pragma once

namespace wire {

enum class RuneAct {
  turnPage,
  equipOne,
  takeOff,
  fuseThem,
  enhanceBig = 6,
  fuseHighest,
  rankUpBig,
  fuseMany = 11,
  rankUpMany,
  breakThemDown,
  lockSmall = 15,
  lockBig,
  equipBest,
  setOrder,
};

}  // namespace wire
