// What the lobby shows of the account: goods, class and trophies in its upper bar, and all that its middle page counts.
#pragma once

namespace GameManager {

void UpdateUserInfo(bool NoUpdateVipReward = false);  // NoUpdateVipReward: the season pass stays as it is

}  // namespace GameManager
