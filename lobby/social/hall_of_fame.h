// The hall of fame: rankings, the leaders of all boards, and what their milestones pay.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

enum class HallofFameType { none, pvp, coop, charLv, trophy, gold, dia, vip, power, max };

void OnClickHallofFameTempTrophyRank();  // the rankings, beginning with trophies
void onclickHallofFame();                // all boards
void onclickHallofFameReward();          // the milestones of the board that the rankings show

std::string placeText(int place);                // "1st", "4th", "22nd"
void showRank(Node item, int rank, bool isOwn);  // with the flag behind it. Own ranks beyond the list read "+100th"

}  // namespace ProcessButton
