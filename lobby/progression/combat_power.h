// Combat power: one number that rates everything the player has collected. The server calculates it.
#pragma once
#include "core/playerinfo.h"
#include "engine/node.h"

namespace ProcessButton {

void GetCombatPowerFromServer(playerinfo::CombatPowerType changed);  // has it recalculated and shows the change

}  // namespace ProcessButton
