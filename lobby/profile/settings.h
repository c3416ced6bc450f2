// What the player sets on this device: volumes, language and frame rate; and the ways to the operators.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window diceSetting{Lasts::page};  // the open settings, or none
void lobbymenupopup_Setting();

}  // namespace ProcessButton
