// For all results: a side's deck, and its summary for the server. Also opens the results of duels.
#pragma once
#include "battle/frame/battle_frame.h"

void showDeck(Node grid, const player& side);
std::string summaryOf(const player& side);  // of the opponent or partner, for the battle history

// Opens the result of a duel. The rewards appear, and count up, when the server has answered.
Node openDuelResult(BattleFrame& battle, bool won, bool reportsWave);
Node openFriendResult(BattleFrame& battle, bool won);  // friendly matches pay nothing
