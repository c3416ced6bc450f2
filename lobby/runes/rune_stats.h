// The combined effect of one colour's runes on the open page.
#pragma once
#include "runes.h"

namespace ProcessButton {

// Returns attack, critical hits and speed in percent, as battles count them.
std::array<float, 3> statBonuses(const RuneGroup& group);
void ShowRuneDetailStat(int colour);  // opens a pop-up that also lists each rune's effect

}  // namespace ProcessButton
