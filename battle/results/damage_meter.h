// A window with the damage of each die in both decks. The results of duels and co-op can open it.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window DamageMeterPopUp{Lasts::screen};  // the open one
void CreateDamageMeterPopup();
std::string LongToSI(int64_t value, int decimals);  // such as 1.05K; truncated, not rounded

}  // namespace ProcessButton
