// Co-op tickets and the dice of the week. What counts for a battle is the day on which it began.
#pragma once
#include "request.h"

namespace server {

bool canPlayCoop(const Account& account);  // true if they have a ticket or are in the co-op tutorial
int64_t diceOfTheWeekInDeck(const Request& request, int64_t day);

}  // namespace server
