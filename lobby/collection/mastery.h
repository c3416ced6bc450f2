// Mastery: bonuses for all dice, bought with the points that combat power earns.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window masteryPopup{Lasts::page};  // the open tree
void ShowMasteryPopup();
int masteryPointsLeft();
void CheckMasteryReddot();  // on its button on the dice page

}  // namespace ProcessButton
