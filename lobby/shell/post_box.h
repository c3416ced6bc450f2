// Letters with goods for the player, each claimed by itself.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window diceMail{Lasts::page};  // the open post box
void lobbymenupopup_PostBox();        // asks for the letters: it opens with the answer

}  // namespace ProcessButton
