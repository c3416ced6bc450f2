// The permanent rankings of all players. Accounts updates and sorts them. Ranking events have boards of their own.
#pragma once

#include "account.h"

namespace server {

enum Ranking { duels = 1, coop, levels, trophies, gold, diamonds, vip, power, lastRanking = power };

int64_t valueOf(const Account& account, int ranking);  // throws if there is no such board
int64_t bestOf(const Account& account, int ranking);  // for milestones; of trophies and combat power, the highest value ever

}  // namespace server
