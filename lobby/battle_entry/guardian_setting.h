// The window where players buy guardians for the monster hunt, enhance their equipment and choose who joins the next stages.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window GuardianSetting{Lasts::screen};  // the open window
void OpenGuardianSetting();

}  // namespace ProcessButton
