// Tells players what they earned in battles whose result they never saw: the result reached the server late, or the game was
// closed during the battle.
#pragma once

namespace ProcessButton {

// Asks the server for such results, and for keys that nobody has claimed. Leaves the keys out while a request for them is on
// its way, because the player may have multiplied them.
void payMissedResults();

}  // namespace ProcessButton
