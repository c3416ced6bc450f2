// Stands over an open window as long as goods fly: it shows what the player owns, since the counters are covered.
#pragma once
#include "engine/node.h"
#include "wire/account.h"

namespace ProcessButton {

Node openPurse(wire::goodsType goods);  // where these fly to; none: the purse doesn't hold them
void drawPurse();                       // while it is open, it counts them up in place of the covered counters

}  // namespace ProcessButton
