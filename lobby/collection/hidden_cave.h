// The cave where hidden heroes sleep. Players wake them with strong dice and use items to let them fight in more battles.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window hiddenHeroWakeObj{Lasts::screen};  // the dice needed to wake a hero

void HiddenHeroPopup(int kind);               // a sleeping hero: offers to go to the cave
void OpenHiddenHeroExtension(int condition);  // a woken hero: battles or time left, and items for more

}  // namespace ProcessButton
