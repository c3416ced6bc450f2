// Shows what a box or a purchase has brought: first the cards and runes one by one, then a list of everything.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window DiceChestObj{Lasts::page};      // the box whose contents are shown; an opening closes it
inline Window Box_FX_a01_Obj{Lasts::screen},  // the bursting box, and the light behind the cards
    DiceChestOpenObj{Lasts::screen};          // the card that is shown

void openResults(std::string_view goods, int box = 0, int boxes = 1);  // goods: a list for wire::readGoods
void openWarBox(std::string_view goods, Action onClosed);              // after a war; onClosed runs when the list closes

}  // namespace ProcessButton
