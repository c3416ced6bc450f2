// The window that sells diamonds for real money, for players who have too few.
#pragma once

namespace ProcessButton {
void DiaPurchasePopup();
bool areDiamondsSold();  // true if the server sells any for real money
}  // namespace ProcessButton
