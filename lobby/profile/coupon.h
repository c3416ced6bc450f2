// Codes of the operators that are worth a present.
#pragma once
#include "lobby/shell/windows.h"

namespace ProcessButton {
void ShowCouponPopUp();
}
