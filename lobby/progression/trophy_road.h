// The trophy road: a milestone for every few trophies, with one reward for everybody and one for owners of the season pass.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window TrophyRewardList{Lasts::page};  // the open list, or none
void OnClickShowTrophyRewardList();
std::optional<int64_t> seasonEnd();
void showSeasonEnd(Node line);  // counts down in its "LastTime"; hides the line when the season ends

}  // namespace ProcessButton

namespace GameManager {
// Updates the lobby's button to the road: the first reward to claim, or the progress towards the next one. While the number
// of trophies counts up, `onCount` receives each value shown.
void VipPassUpdate(Node pass, std::function<void(int64_t trophies)> onCount);
}  // namespace GameManager
