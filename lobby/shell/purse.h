// Shows the player's amounts above an open window while goods are flying, because the window covers the lobby's counters.
#pragma once
#include "engine/node.h"
#include "wire/account.h"

namespace ProcessButton {

Node openPurse(wire::goodsType goods);  // returns where the goods fly to; none if the purse doesn't show this type
void drawPurse();                       // updates the amounts if the purse is open

}  // namespace ProcessButton
