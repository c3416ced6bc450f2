// The window where the player enters a coupon code from the operators to get a gift.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {
void ShowCouponPopUp();
}
