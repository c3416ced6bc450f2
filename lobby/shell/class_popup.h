// The player's class has changed: the old and the new medal.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window ClassPopup{Lasts::screen};  // the open one, or none
void ClassUpPopup(int preClass, int nextClass);
void ClassDownPopup(int preClass, int nextClass);

}  // namespace ProcessButton
