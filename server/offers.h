// What is offered to each player for some days.
#pragma once

#include "request.h"

namespace server {

void beginOffers(Request& request);          // once, as soon as the player's class is high enough
void renewOffersOfTheDay(Request& request);  // the store's
void renewLimitedOffer(Request& request);
void payRefundBox(Request& request, int shelf);  // a row of StoreTemplate; its price comes back later

}  // namespace server
