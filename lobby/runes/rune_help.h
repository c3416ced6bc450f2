// All about runes in five pictures, whenever the player asks.
#pragma once

namespace ProcessButton {

void HelpPopupRune();

}  // namespace ProcessButton
