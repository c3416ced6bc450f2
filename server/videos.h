// Burning time: after a video, duels pay more gold for a while.
#pragma once

#include "request.h"

namespace server {

int64_t burningBonus(Request& request, int64_t gold);  // 0 outside burning time

}  // namespace server
