// What a duel changes in an account: trophies, gold, streaks, quests.
#pragma once
#include "request.h"

namespace server {

void finishDuel(Request& request, bool lost);

}  // namespace server
