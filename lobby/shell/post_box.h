// The player's letters. Each holds goods, which are claimed letter by letter.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window diceMail{Lasts::page};  // the open post box
void lobbymenupopup_PostBox();        // asks for the letters; the server's reply opens the post box

}  // namespace ProcessButton
