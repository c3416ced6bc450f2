// What each die of both decks has done in the battle: behind the results of duels and co-op.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window DamageMeterPopUp{Lasts::screen};  // the open one
void CreateDamageMeterPopup();
std::string LongToSI(int64_t value, int decimals);  // 1.05K: cut, never rounded

}  // namespace ProcessButton
