// The quests of the day and the guide quest: whatever a player does is counted here.
#pragma once

#include "request.h"

namespace server {

using Quest = wire::DailyQuestIndex_;

// The value belongs to kinds that name one: the star grade that was reached.
void count(Request& request, Quest kind, int64_t amount = 1, int64_t value = 0);

}  // namespace server
