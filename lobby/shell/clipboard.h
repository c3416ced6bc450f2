// Codes and numbers that players hand on to each other.
#pragma once

namespace ProcessButton {

void CopyText(const std::string& textToCopy);  // and says so

}  // namespace ProcessButton
