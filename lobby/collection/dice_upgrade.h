// Upgrades of dice: each raises a die's level and the critical damage that all dice share.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

void LevelUpgrade(int key);  // asks the server for the next level of an owned die

inline Window DiceUpgradePopup{Lasts::page};  // shows what the upgrade has brought

// Runs when the die's card has closed. On the dice page, the gained critical damage then flies from the die to the total.
void OnClickDiceUpgradeEffect();
void DestroyCriticalEffect();
void cancelUpgradeEffect();  // when the player leaves the page
void CriticalLabelUpdate();  // shows the total, without the gain that has yet to arrive

}  // namespace ProcessButton
