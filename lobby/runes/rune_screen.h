// The screen of runes: the page that goes into battle, and all that the player has.
#pragma once
#include "lobby/shell/windows.h"

namespace ProcessButton {

inline Window diceRune{Until::page};   // the open screen
void OpenRuneInventory();
void UpdateRunePlane();                // draws the page
void UpdateRuneInventory();            // and the list

bool RuneReddotUpdate();               // is there something to see?
void SetRuneReddot(int colour, bool isNew);

}  // namespace ProcessButton
