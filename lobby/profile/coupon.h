// Codes of the operators that are worth a present.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {
void ShowCouponPopUp();
}
