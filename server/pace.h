// How fast battles can go. The server sees most of them only at their beginning and at their end, so it pays for no more
// waves than fit in between. A battle of which it hears only at its end began, at the earliest, when the last one was paid.
#pragma once

#include "request.h"

namespace server {

enum class Fight { duel = 1, coop, totalWar };  // as the tables number them

void beginFight(Request& request);
int wavesFought(Request& request, Fight fight);                    // at most, since then; a new fight may begin
int wavesWithin(const Content& content, Fight fight, int64_t ms);  // that can be over in this time

}  // namespace server
