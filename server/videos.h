// What watched videos bring beyond their day: burning time, in which duels pay more gold.
#pragma once

#include "request.h"

namespace server {

int64_t burningBonus(Request& request, int64_t gold);  // 0 outside burning time

}  // namespace server
