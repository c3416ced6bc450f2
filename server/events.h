// What the game learns of the running events with its account.
#pragma once
#include "calendar.h"

namespace server {

std::string eventPeriods(int64_t now);  // of the special event and that of the month
std::string bossEvent(int64_t now);     // when, whom, and what for

}  // namespace server
