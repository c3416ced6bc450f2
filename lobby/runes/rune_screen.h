// The rune screen: the page of equipped runes, and a list of the others.
#pragma once
#include "runes.h"
#include "ui/windows.h"

namespace ProcessButton {

inline Window diceRune{Lasts::page};  // the open screen
void OpenRuneInventory();
void UpdateRunePlane();               // redraws the page
void UpdateRuneInventory();           // redraws the list
Rune selectedRune();                  // selected in the list; a tap on a place puts it there
void SelectedRune(const Rune& rune);  // selects it; none or the selected one: deselects

void setLockMode(bool on);                                             // while on, a tap on a rune locks or unlocks it
int currentRuneColour();                                               // of the open list
void explainWhenHeld(Node place, const std::function<Rune()>& which);  // describes the rune while the place is held

bool RuneReddotUpdate();  // true if the button to this screen needs a red dot
void SetRuneReddot(int colour, bool isNew);

}  // namespace ProcessButton
