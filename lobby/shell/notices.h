// News of the operators: a list in the lobby, each with a text of its own, and lines that run over the screen.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window noticemessageListobj{Lasts::page}, noticemessageobj{Lasts::page};  // the open list, and the open notice
void lobbymenupopup_Notice();  // opens the list; the notices come with the answer

}  // namespace ProcessButton
