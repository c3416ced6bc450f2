// Pop-ups for a change of the player's class. They show the old and the new medal.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window ClassPopup{Lasts::screen};  // the open one, or none
void ClassUpPopup(int preClass, int nextClass);
void ClassDownPopup(int preClass, int nextClass);

}  // namespace ProcessButton
