// The combat power: one number for all that the player has collected. The server counts it.
#pragma once
#include "core/playerinfo.h"
#include "engine/node.h"

namespace ProcessButton {

void GetCombatPowerFromServer(playerinfo::CombatPowerType changed);  // counts it anew and shows the change

}  // namespace ProcessButton
