// The player's questions to the operators, each a conversation of its own.
#pragma once

namespace ProcessButton {

void OpenFAQmain();

}  // namespace ProcessButton
