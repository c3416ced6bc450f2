// What came out of a box or a purchase: the cards and runes one after the other, and then all of it together.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window DiceChestObj{Until::page};  // the box whose contents are shown: an opening takes its place
inline Window DiceChestOpenObj{Until::screen}, DiceAllOpenObj{Until::screen};  // the card on show; the summary

void openResults(std::string_view goods);  // a list as wire::readGoods reads it

}  // namespace ProcessButton
