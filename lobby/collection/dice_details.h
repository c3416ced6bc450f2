// The large card of a die: its skill, its values, and what the player can do with it.
#pragma once
#include "engine/state.h"
#include "ui/windows.h"

namespace ProcessButton {

inline Window diceMonsterInfo{Lasts::page};  // the open card
inline Node _collectDice;                    // the card in the list from which it was opened
inline PerLogin<int> _collectDiceIndex;      // the die's key; 0: none

void diceinfo_collect_usedice(int key, Node parentobj);  // opens the card of an owned die
void clickgetabledice(int kind);                         // opens the card of any dice kind
void DiceInfoPopupUpdate(int key);                       // redraws the open card after an upgrade

}  // namespace ProcessButton
