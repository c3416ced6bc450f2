// The bag: boxes and other things that the player has, and what they are used for.
#pragma once

namespace ProcessButton {

void OpenInventory(int item = 0);  // with this one chosen, or none

}  // namespace ProcessButton
