// The cave in which hidden heroes sleep: strong dice wake them. Cool items keep a woken one from resting.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window hiddenHeroWakeObj{Lasts::screen};  // the dice for which a hero waits

void HiddenHeroPopup(int kind);               // of a hero that still sleeps: the way to the cave
void OpenHiddenHeroExtension(int condition);  // of a woken one: how long they stay, and what they like

}  // namespace ProcessButton
