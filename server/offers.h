// Offers to each player that last for some days.
#pragma once

#include "request.h"

namespace server {

void beginOffers(Request& request);          // once, as soon as the player's class is high enough
void renewOffersOfTheDay(Request& request);  // renews the store's daily offers
void renewLimitedOffer(Request& request);
void payRefundBox(Request& request, int shelf);  // shelf: a row of StoreTemplate; the price is refunded later

}  // namespace server
