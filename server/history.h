// The last battles of each player.
#pragma once
#include "request.h"

namespace server {

constexpr const char* farthestBattle = "farthest battle";  // the note of co-op's best one, as the list has it

// The opponent or partner as the game tells of them: name#trophies#combat power#dice#id. The battle's entry in the list, or
// nothing.
std::string remember(Request& request, const char* kind, bool lost, std::string_view other, int64_t pointsOrWave);

}  // namespace server
