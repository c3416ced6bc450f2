// Explains runes in five pictures.
#pragma once

namespace ProcessButton {

void HelpPopupRune();

}  // namespace ProcessButton
