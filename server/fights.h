// Battles against the computer. The server sees each of them only when the game asks for it and when it tells how it ended,
// perhaps much later and behind the next one. So each has a mark, the fourth value of both requests.
#pragma once

#include "pace.h"
#include "request.h"

namespace server {

struct OpenFight {  // not paid yet
  std::string mark;
  Fight kind = Fight::duel;
  int64_t deck = 0;                // a total war's: of its own dice or random ones; in co-op: its dice of the week
  int64_t day = 0;                 // on which it began
  int64_t began = 0, nextOne = 0;  // on the steady clock; when the player's next one began, or 0
  auto fields() { return std::tie(mark, kind, deck, day, began, nextOne); }
};

void openFight(Request& request, Fight kind, int64_t deck = 0);

// The one that the request speaks of is over; none: it never began, or it is paid already.
std::optional<OpenFight> endFight(Request& request, Fight kind);

int64_t timeFought(const Request& request, const OpenFight& fight);  // at most, in ms: until the next one began

// The waves that a player says to have reached, as far as they fit in before the next fight; 0: not even the first one can
// be over.
int wavesFought(const Request& request, const OpenFight& fight, int reached);

// How much stronger than the player's deck the next opponent's is, in fifths of a level. A defeat takes away what two
// victories add, so whatever the deck and the way to play, about two duels of three are won.
int opponentsLead(const Account& account);
void changeLead(Account& account, bool lost);

}  // namespace server
