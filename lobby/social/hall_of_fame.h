// The hall of fame: rankings, the leaders of all boards, and the rewards for milestones.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

enum class HallofFameType { none, pvp, coop, charLv, trophy, gold, dia, vip, power, max };

void OnClickHallofFameTempTrophyRank();  // opens the rankings, first the one for trophies
void onclickHallofFame();                // opens the overview of all boards
void onclickHallofFameReward();          // opens the milestones of the board shown in the rankings

std::string ordinalText(int place);  // "1st", "4th", "22nd"
// Draws the rank and its flag. The player's own rank reads "+100th" if it is beyond the end of the list.
void showRank(Node item, int rank, bool isOwn);

}  // namespace ProcessButton
