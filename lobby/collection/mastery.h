// Mastery: bonuses for all dice, bought with the points that combat power earns.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window masteryPopup{Lasts::page};  // the open window
void ShowMasteryPopup();
int masteryPointsLeft();
void CheckMasteryReddot();  // updates the red dot of its button on the dice page

}  // namespace ProcessButton
