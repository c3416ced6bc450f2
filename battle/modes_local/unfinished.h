// A battle with the computer that the game doesn't live to end counts as it stood: the duel is lost, and co-op pays its
// stages. The next start says so.
#pragma once

class BattleFrame;

namespace unfinished {

void keep(const BattleFrame& battle, int type);  // 1 duel, 2 co-op: with each wave
void forget();                                   // its result is shown

}  // namespace unfinished
