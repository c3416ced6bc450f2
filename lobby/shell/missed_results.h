// Tells players what they earned in battles whose result they never saw: the result reached the server late, or the game was
// closed during the battle.
#pragma once

namespace ProcessButton {

// Asks the server to pay for such battles, and for co-op keys that the player hasn't claimed. Leaves out the keys while a
// request for them is on its way, because the player may have multiplied them.
void claimMissedRewards();

}  // namespace ProcessButton
