// A battle against the computer is paid once, as itself, however late the server hears how it ended: it has a mark, made
// when the game asks for it. Who closes the game in a duel has lost it; other battles pay what was reached.
#pragma once
#include "ui/requests.h"

namespace fight {

using ProcessButton::RequestValue;
using wire::Totalpacket_type;

void open(Totalpacket_type request, const RequestValue& value, const RequestValue& value2 = {});  // asks for one

struct Result {  // as the server is asked to pay it
  Totalpacket_type reward;
  RequestValue outcome, more, other;
};
void reach(const Result& result);  // with each wave: what it would come to if the game ended now
void pay(const Result& result);    // it is over; also for battles between players, of which the server knows

std::string mark();  // of the battle on the screen; those between players have none

// The answer that is being handled lets the player into the battle that was asked for last, and into no earlier one.
bool isLetIn();

// The answer that is being handled says what the battle on the screen has paid. All others the lobby tells of.
bool isAnswered();

}  // namespace fight
