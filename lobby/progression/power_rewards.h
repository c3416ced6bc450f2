// The milestones of combat power, three on a page. Each pays a reward once the player's highest power has reached it.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window CombatPowerRewardPopup{Lasts::page};  // the open window, or none
void OnClickCombatPowerReward();

}  // namespace ProcessButton
