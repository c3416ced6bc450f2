// The window of the capsule machine, which is available only on the days given in its table.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window GachaObj{Lasts::page};

void ShowGachaPopUP();  // opens the window, or redraws it if it is open

}  // namespace ProcessButton
