// The guardians of the monster hunt: bought, their equipment enhanced, and chosen for the next stages.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window GuardianSetting{Lasts::screen};  // the open window
void OpenGuardianSetting();

}  // namespace ProcessButton
