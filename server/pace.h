// How fast battles can go. The server sees most of them only at their beginning and at their end, so it pays for no more
// waves than fit in between. A battle of which it hears only at its end began, at the earliest, when the last one was paid.
#pragma once

#include "request.h"

namespace server {

enum class Fight { duel = 1, coop, totalWar };  // as the tables number them

void beginFight(Request& request);
void beginComputerFight(Request& request, Fight fight);
bool endComputerFight(Request& request, Fight fight);  // false: none has begun, or it has ended already

// The waves that a player says to have reached, as far as that can be; 0: not even the first one can be over. What
// follows is a new fight.
int wavesFought(Request& request, Fight fight, int reached = 1);
int wavesFought(const Content& content, Fight fight, int reached, int64_t ms);

// That can have come to one side of a live battle in this wave: its own, and those of which the other side got rid.
int64_t mostMonsters(const Content& content, Fight fight, int wave, int64_t ms);

}  // namespace server
