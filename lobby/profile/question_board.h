// The player's questions to the operators. Each one starts a conversation.
#pragma once

namespace ProcessButton {

void OpenFAQmain();

}  // namespace ProcessButton
