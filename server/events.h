// The running events, as the game receives them with the account.
#pragma once
#include "calendar.h"

namespace server {

std::string eventPeriods(int64_t now);  // of the special event and the monthly event
std::string bossEvent(int64_t now);     // its period, its boss and the rewards

}  // namespace server
