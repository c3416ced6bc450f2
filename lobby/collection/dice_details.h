// The large card of a die: what it does, what it is worth, and what the player can do with it.
#pragma once
#include "engine/state.h"
#include "ui/windows.h"

namespace ProcessButton {

inline Window diceMonsterInfo{Lasts::page};  // the open card
inline Node _collectDice;                    // the card in the list from which it was opened
inline PerLogin<int> _collectDiceIndex;      // the die's key; 0: none

void diceinfo_collect_usedice(int key, Node parentobj);  // one that the player has
void clickgetabledice(int kind);                         // one that can be found
void DiceInfoPopupUpdate(int key);                       // after an upgrade, if it is open

}  // namespace ProcessButton
