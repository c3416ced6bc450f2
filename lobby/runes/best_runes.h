// The strongest runes go onto the open page at once; equal ones by the player's order of stats.
#pragma once

namespace ProcessButton {

void RuneAutoEquip();
void OpenRuneAutoSetting();  // that order

}  // namespace ProcessButton
