// The hidden fort on the world map, where players enter the total war and the punitive war.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window HiddenFortPopUpObj{Lasts::screen};  // the open window
void OpenHiddenFortPopUp();

}  // namespace ProcessButton
