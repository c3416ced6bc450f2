// News from the operators: a list in the lobby whose entries open a longer text, and single lines shown over the screen.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window noticemessageListobj{Lasts::page}, noticemessageobj{Lasts::page};  // the open list, and the open notice
void lobbymenupopup_Notice();  // opens the list; the server's reply fills it

}  // namespace ProcessButton
