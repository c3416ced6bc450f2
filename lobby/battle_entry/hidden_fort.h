// The hidden fort on the world map: the ways into the total war and the punitive war.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

inline Node HiddenFortPopUpObj;                 // the open window
void OpenHiddenFortPopUp();

}  // namespace ProcessButton
