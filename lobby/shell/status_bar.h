// What the lobby shows of the account: goods, class and trophies in its upper bar, and all that its middle page counts.
#pragma once

namespace GameManager {

void UpdateUserInfo(bool NoUpdateVipReward = false);  // NoUpdateVipReward: the season pass stays as it is

float classShare();  // of the way from the player's class to the next one; 1 in the last

}  // namespace GameManager
