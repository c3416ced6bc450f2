// Battles against the computer. The server only learns when one begins and how it ended, perhaps much later and after the
// next one began. So each battle has an id, which is the fourth value of both requests.
#pragma once

#include "request.h"
#include "wave_limits.h"

namespace server {

struct OpenFight {  // not paid yet
  std::string battleId;
  Fight kind = Fight::duel;
  int64_t detail = 0;                // total war: 1 for random dice; co-op: number of dice of the week; duels: 0
  int64_t day = 0;                   // on which it began
  int64_t began = 0, nextBegan = 0;  // steady clock; nextBegan: when the player's next battle began, or 0
  auto fields() { return std::tie(battleId, kind, detail, day, began, nextBegan); }
};

void openFight(Request& request, Fight kind, int64_t detail = 0);

// Ends the battle that the request names. None if it never began or is already paid.
std::optional<OpenFight> endFight(Request& request, Fight kind);

// Upper limit in ms: the time until the next battle began.
int64_t fightDuration(const Request& request, const OpenFight& fight);

// Returns how many of the reported waves fit into that time; 0: not even the first one can be over.
int possibleWaves(const Request& request, const OpenFight& fight, int reached);

// Returns how much stronger the next opponent's deck is than the player's, in fifths of a level. A defeat lowers this twice
// as much as a victory raises it. So every player wins about two duels of three.
int opponentsLead(const Account& account);
void updateOpponentsLead(Account& account, bool lost);

}  // namespace server
