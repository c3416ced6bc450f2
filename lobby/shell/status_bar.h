// Updates what the lobby shows of the account: goods, class and trophies in the upper bar, all numbers on the middle page.
#pragma once

namespace GameManager {

void UpdateUserInfo(bool NoUpdateVipReward = false);  // NoUpdateVipReward: the season pass stays as it is

}  // namespace GameManager
