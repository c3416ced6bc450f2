// Upgrades of dice: each raises a die's level and the critical damage that all dice share.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

void LevelUpgrade(int key);  // asks for the next level of an owned die

inline Window DiceUpgradePopup{Lasts::page};  // shows what it has brought

// On the dice page the gained critical damage flies from the die to the total, once the die's card has been closed.
void OnClickDiceUpgradeEffect();
void DestroyCriticalEffect();
void forgetUpgradeEffect();  // the player leaves the page
void CriticalLabelUpdate();  // the total, without what is still to come

}  // namespace ProcessButton
