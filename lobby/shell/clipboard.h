// Copies codes and numbers that players share with each other.
#pragma once

namespace ProcessButton {

void CopyText(const std::string& textToCopy);  // also tells the player

}  // namespace ProcessButton
