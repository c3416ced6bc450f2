// News about great prizes from the capsule machine, for all players.
#pragma once
#include "request.h"

namespace server {

void showCapsuleNews(Request& request);
void showNewCapsuleNews(Request& request);  // unless the player has already seen it

}  // namespace server
