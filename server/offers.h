// What is offered to each player for some days.
#pragma once

#include "request.h"

namespace server {

void beginOffers(Request& request);              // once, as soon as the player's class is high enough
void payRefundBox(Request& request, int shelf);  // a row of StoreTemplate; its price comes back later

}  // namespace server
