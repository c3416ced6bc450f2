// The bag, where players look at and use their boxes and other items.
#pragma once

namespace ProcessButton {

void OpenInventory(int item = 0);  // item: selected at once; 0: none

}  // namespace ProcessButton
