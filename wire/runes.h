// What players do with their runes.
#pragma once

namespace wire {

// So many of one colour and grade become a better one.
constexpr int fewestToFuse = 3, mostToFuse = 8, bigRunesToRankUp = 5;

// As requests number it.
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
