// The player's last battles.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

inline Node diceHistory;                  // the open list
void lobbymenupopup_BattleRecord();       // opens it; the battles come with the answer

}  // namespace ProcessButton
