// What a duel changes in an account: trophies, gold, streaks, quests.
#pragma once
#include "request.h"

namespace server {

void finishDuel(Request& request, bool lost);
void payMissedDuel(Request& request, Ending ending);  // whose end the player hasn't seen: the lobby tells of it

}  // namespace server
