// The capsule machine's window, while there is one.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window GachaObj{Lasts::page};

void ShowGachaPopUP();  // or draws the open one anew

}  // namespace ProcessButton
