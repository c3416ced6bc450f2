// What the runes of one colour do on the open page.
#pragma once
#include "runes.h"

namespace ProcessButton {

std::array<float, 3> sumsOf(const RuneGroup& group);  // attack, critical hits and speed in percent, as battles count them
void ShowRuneDetailStat(int colour);                  // place by place

}  // namespace ProcessButton
