// The trophy road: a milestone for every few trophies, with a reward for all and one for those who have the season pass.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window TrophyRewardList{Lasts::page};  // the open list, or none
void OnClickShowTrophyRewardList();
std::optional<int64_t> seasonEnd();
void showSeasonEnd(Node line);  // in its "LastTime"; the line goes with the season

}  // namespace ProcessButton

namespace GameManager {
// The lobby's button to it: the first reward to claim, or the way to the next one. What else shows the trophies counts
// along.
void VipPassUpdate(Node pass, std::function<void(int64_t trophies)> also);
}  // namespace GameManager
