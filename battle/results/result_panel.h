// Common parts of all result screens: how they open, the rewards, and the details behind an arrow.
#pragma once
#include "engine/node.h"
#include "engine/routine.h"
#include "engine/state.h"
#include "wire/goods.h"

Node createResultPanel(std::string_view name);  // opens it over the battle, and closes an open question
Routine revealResult(Node result, bool won);    // first shows who has won, then the window with the rewards

void listRewards(Node grid, const std::vector<wire::Goods>& rewards);  // for the wars

namespace GameManager {

Routine UpdateNumIncrease(Node result, int trophy, int gold, int crystal);  // counts the totals up, and lost trophies down
void battleResult(Node result);                                             // opens or closes the details
inline PerBattle<bool> isBattleResultOpen;

inline PerBattle<int> coopMarkEventTotalReward, coopMarkEventBaseReward;  // from the last line that the server sent

}  // namespace GameManager
