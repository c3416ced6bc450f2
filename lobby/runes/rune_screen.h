// The screen of runes: the page that goes into battle, and all that the player has.
#pragma once
#include "runes.h"
#include "ui/windows.h"

namespace ProcessButton {

inline Window diceRune{Lasts::page};  // the open screen
void OpenRuneInventory();
void UpdateRunePlane();               // draws the page
void UpdateRuneInventory();           // and the list
Rune selectedRune();                  // waits for a place
void SelectedRune(const Rune& rune);  // none, or the same again: nothing waits any more

void lockRunes(bool on);                                               // by tapping them
int openRuneColour();                                                  // of the list
void explainWhenHeld(Node place, const std::function<Rune()>& which);  // until the finger is lifted

bool RuneReddotUpdate();  // is there something to see?
void SetRuneReddot(int colour, bool isNew);

}  // namespace ProcessButton
