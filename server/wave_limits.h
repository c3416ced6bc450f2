// How fast battles can go. Nobody is paid for more waves than fit into the duration of their battle.
#pragma once

#include "content.h"
#include "wire/fight.h"

namespace server {

using wire::Fight;

// Returns how many of the reported waves a player can have reached in this time; 0: not even the first one can be over.
int possibleWaves(const Content& content, Fight fight, int reached, int64_t ms);

// Returns the most monsters that one side of a live battle can have met in this wave: its own, and those that the other side
// has sent.
int64_t maxMonsters(const Content& content, Fight fight, int wave, int64_t ms);

}  // namespace server
