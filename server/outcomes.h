// How battles between players ended, until it is paid. The battle server knows it (World::keepOutcome); whoever missed the
// end is told in the lobby.
#pragma once
#include "request.h"

namespace server {

std::optional<Outcome> takeLastOutcome(Request& request, int mode);  // those before it are paid as missed ones
void payMissedOutcomes(Request& request, int mode);

// More that a battle pays: its result lists it below the trophies and the gold.
void giveMore(Request& request, wire::goodsType type, int64_t amount);

void payMissedDuel(Request& request, const Outcome& duel);
void payMissedCoop(Request& request, const Outcome& battle);

}  // namespace server
