// The last battles of each player.
#pragma once
#include "request.h"

namespace server {

// The opponent or partner as the game tells of them: name#trophies#combat power#dice#id.
void remember(Request& request, const char* kind, bool lost, std::string_view other, int64_t pointsOrWave);

}  // namespace server
