// What the results of all battles have in common: how they open, what was won, and the details behind an arrow.
#pragma once
#include "engine/node.h"
#include "engine/routine.h"
#include "engine/state.h"
#include "wire/goods.h"

Node makeResult(std::string_view name);     // over the battle; what was asked in it is settled
Routine openResult(Node result, bool won);  // the lamp tells who has won, then comes the window with the rewards

void listPrizes(Node grid, const std::vector<wire::Goods>& prizes);  // of the wars

namespace GameManager {

Routine UpdateNumIncrease(Node result, int trophy, int gold, int crystal);  // the totals count up, trophies also down
void battleResult(Node result);                                             // details out, or in
inline PerBattle<bool> isBattleResultOpen;

inline PerBattle<int> coopMarkEventTotalReward, coopMarkEventBaseReward;  // of the last line that the server added

}  // namespace GameManager
