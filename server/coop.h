// Co-op's tickets and its dice of the week: a battle takes those of the day on which it began.
#pragma once
#include "request.h"

namespace server {

bool mayFightTogether(const Account& account);  // has a ticket, or needs none in the lesson
int64_t diceOfTheWeekInDeck(const Request& request, int64_t day);

}  // namespace server
