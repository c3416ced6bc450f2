// Dice of a high level awaken to a stronger form.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window diceHeroAwake{Lasts::page};  // the open window: what a die becomes, and the price
void ClickDice_Awake(int kind, int key);   // key 0: the player doesn't have that die
bool awakens(int kind);
bool canAwaken(int key);  // now

}  // namespace ProcessButton
