// The latest battles of each player.
#pragma once
#include "request.h"

namespace server {

constexpr const char* farthestBattle = "farthest battle";  // a note: the player's best co-op battle, as an entry of the list

// Adds a battle to the list and returns its entry. `other` is the opponent or partner, as reported by the game:
// name#trophies#combat power#dice#id. If that is invalid, nothing is added and the result is empty.
std::string addToHistory(Request& request, const char* kind, bool lost, std::string_view other, int64_t pointsOrWave);

}  // namespace server
