// Duels whose end the player hasn't seen.
#pragma once
#include "request.h"

namespace server {

void payMissedDuel(Request& request, Ending ending);  // and tells of it in the lobby

}  // namespace server
