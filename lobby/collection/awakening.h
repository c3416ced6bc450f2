// Awakening turns dice of a high level into a stronger form.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window diceHeroAwake{Lasts::page};  // the open window: what a die becomes, and the price
void ClickDice_Awake(int kind, int key);   // key 0: the player doesn't have that die
bool hasAwakening(int kind);
bool canAwaken(int key);  // true if the player can awaken this die now

}  // namespace ProcessButton
