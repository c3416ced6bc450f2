// Battles whose result the player doesn't see any more: the server has heard of them late, or the game was closed in them.
// The lobby tells what they have paid.
#pragma once

namespace ProcessButton {

// Asks for those of which only the server knows, and for keys that nobody has claimed: not for those of a result that is on
// its way, which the player may have multiplied.
void payMissedResults();

}  // namespace ProcessButton
