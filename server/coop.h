// Co-op's tickets and its dice of the week: a battle takes those of the day on which it began.
#pragma once
#include "request.h"

namespace server {

// A live battle that ends before this stage pays nothing and takes no ticket: a partner who lets the first monsters through
// would else cost one. Newcomers get some fifteen stages far.
constexpr int leastStage = 5;

bool mayFightTogether(const Account& account);  // has a ticket, or needs none in the lesson
int64_t diceOfTheWeekInDeck(const Request& request, int64_t day);

}  // namespace server
