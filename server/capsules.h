// What players have won from the capsule machine, as all others hear it.
#pragma once
#include "request.h"

namespace server {

void showCapsuleNews(Request& request);
void showFreshCapsuleNews(Request& request);  // unless the player has heard of it

}  // namespace server
