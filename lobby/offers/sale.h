// Offers that last for some days.
#pragma once
#include "engine/node.h"
#include "engine/state.h"

namespace ProcessButton {

inline PerLogin<bool> offersHaveCome;  // since the player was last in the lobby: their buttons shine

void showSaleEnd(Node label, int64_t end);  // "Ends in 2d 5h", and that it is over

}  // namespace ProcessButton
