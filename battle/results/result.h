// What the results of all battles show and report of a side.
#pragma once
#include "battle/frame/battle_frame.h"

void showDeck(Node grid, const player& side);
std::string summaryOf(const player& side);  // the opponent or partner, for the player's record of battles

// The end of a duel. The server pays for it; what it pays comes later and counts up.
Node openDuelResult(BattleFrame& battle, bool won, bool countsWave);
Node openFriendResult(BattleFrame& battle, bool won);  // a match of friends pays nothing
