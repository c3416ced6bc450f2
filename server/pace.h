// How fast battles can go: nobody is paid for more waves than fit into the time that a battle took.
#pragma once

#include "content.h"
#include "wire/fight.h"

namespace server {

using wire::Fight;

// The waves that a player says to have reached, as far as that can be; 0: not even the first one can be over.
int wavesFought(const Content& content, Fight fight, int reached, int64_t ms);

// That can have come to one side of a live battle in this wave: its own, and those of which the other side got rid.
int64_t mostMonsters(const Content& content, Fight fight, int wave, int64_t ms);

}  // namespace server
