// The card of a die: what it does and what it is worth now.
#pragma once
#include "engine/routine.h"

class Character;

namespace GameManager {

RoutineRef OpenDiceInfoPopup(std::string_view templateName, Character& die, float delay);
void CloseDiceInfoPopup();

}  // namespace GameManager
