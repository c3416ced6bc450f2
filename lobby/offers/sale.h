// Shared by the offers that last for a few days.
#pragma once
#include "engine/node.h"
#include "engine/state.h"

namespace ProcessButton {

inline PerLogin<bool> hasNewOffers;  // while true, the buttons of new offers shine; false once the player leaves the lobby

void showSaleEnd(Node label, int64_t end);  // shows "Ends in 2d 5h", and afterwards that the sale is over

}  // namespace ProcessButton
