// Pays players for live battles. The server stores how a battle ended (World::saveOutcome) until it is paid. Players who
// missed the end see their reward in the lobby.
#pragma once
#include "request.h"

namespace server {

std::optional<Outcome> takeLastOutcome(Request& request, int mode);  // pays earlier battles as missed ones
void payMissedOutcomes(Request& request, int mode);

// Gives a further reward. The battle's result lists it below trophies and gold.
void giveExtra(Request& request, wire::goodsType type, int64_t amount);

void payMissedDuel(Request& request, const Outcome& duel);
void payMissedCoop(Request& request, const Outcome& battle);

}  // namespace server
