// The player's last battles.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window diceHistory{Lasts::page};  // the open list
void lobbymenupopup_BattleRecord();      // opens the list; the server's reply fills it

}  // namespace ProcessButton
