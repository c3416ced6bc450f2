// The milestones of combat power: a reward for each that the player's highest power has reached, three on a page.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window CombatPowerRewardPopup{Lasts::page};  // the open one, or none
void OnClickCombatPowerReward();

}  // namespace ProcessButton
