// Equips the strongest runes on the open page. The player's order of stats decides between equally strong ones.
#pragma once

namespace ProcessButton {

void RuneAutoEquip();
void OpenRuneAutoSetting();  // lets the player change that order

}  // namespace ProcessButton
