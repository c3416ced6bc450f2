// The settings of this device: volumes, language and frame rate. The window also leads to the operators.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window diceSetting{Lasts::page};  // the open settings, or none
void lobbymenupopup_Setting();

}  // namespace ProcessButton
