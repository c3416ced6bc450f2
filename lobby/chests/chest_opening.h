// What came out of a box or a purchase: the cards and runes one after the other, and then all of it together.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window DiceChestObj{Lasts::page};      // the box whose contents are shown: an opening takes its place
inline Window Box_FX_a01_Obj{Lasts::screen},  // the box that bursts, and the light behind the cards
    DiceChestOpenObj{Lasts::screen};          // the card on show

void openResults(std::string_view goods, int box = 0, int boxes = 1);  // a list as wire::readGoods reads it
void openWarBox(std::string_view goods, Action leave);                 // over a war's result, which the list's button leaves

}  // namespace ProcessButton
