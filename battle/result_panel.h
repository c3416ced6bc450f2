// The totals of a battle's result, and the details behind its arrow.
#pragma once
#include "engine/node.h"
#include "engine/routine.h"
#include "engine/state.h"

namespace GameManager {

Routine UpdateNumIncrease(Node result, int trophy, int gold, int crystal);  // the totals count up
void battleResult(Node result, bool isAuto);                                // details out, or in unless isAuto
inline PerBattle<bool> isBattleResultOpen;

inline PerBattle<int> coopMarkEventTotalReward, coopMarkEventBaseReward;  // of the last line that the server added

}  // namespace GameManager
