// The window with all diamonds for money: for players who are short of them.
#pragma once

namespace ProcessButton {
void DiaPurchasePopup();
bool areDiamondsSold();  // for money
}  // namespace ProcessButton
