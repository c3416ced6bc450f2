// A battle on this machine is paid also when the game doesn't live to hear of it: at the next start the server is asked
// until it has answered, and the player is told. Who closes the game in a duel has lost it; other battles pay what was
// reached.
#pragma once
#include "ui/requests.h"

namespace unfinished {

struct Result {  // as the server is asked to pay it
  wire::Totalpacket_type reward;
  ProcessButton::RequestValue outcome, more, other;
};
void keep(const Result& result);  // with each wave: what it would come to if the game ended now
void end(const Result& result);   // the battle is over, and asks by itself

}  // namespace unfinished
