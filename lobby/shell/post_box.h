// Letters with goods for the player, each claimed by itself.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

inline Node diceMail;             // the open post box
void lobbymenupopup_PostBox();    // asks for the letters: it opens with the answer

}  // namespace ProcessButton
