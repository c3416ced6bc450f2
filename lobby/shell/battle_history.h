// The player's last battles.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window diceHistory{Lasts::page};  // the open list
void lobbymenupopup_BattleRecord();      // opens it; the battles come with the answer

}  // namespace ProcessButton
