// Mastery: bonuses for all dice, bought with the points that combat power earns.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

inline Node masteryPopup;       // the open tree
void ShowMasteryPopup();
int masteryPointsLeft();
void CheckMasteryReddot();      // on its button on the dice page

}  // namespace ProcessButton
