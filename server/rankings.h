// The boards on which all players stand for ever. Accounts keeps them sorted; ranking events count on boards of their own.
#pragma once

#include "account.h"

namespace server {

enum Ranking { duels = 1, coop, levels, trophies, gold, diamonds, vip, power, lastRanking = power };

int64_t valueOf(const Account& account, int ranking);  // throws when there is no such board
int64_t bestOf(const Account& account, int ranking);   // ever: what milestones go by

}  // namespace server
