// What the results of all battles show and report of a side.
#pragma once
#include "battle/board/player.h"

void showDeck(Node grid, const player& side);
std::string summaryOf(const player& side);   // the opponent or partner, for the player's record of battles
