// The info card of a die: its ability and its current values.
#pragma once
#include "engine/routine.h"
#include "ui/windows.h"

class Character;

namespace GameManager {

inline ProcessButton::Window DetialPopup{ProcessButton::Lasts::page};  // the open card; there is only one

// Without a parent, the card opens at the battle's usual place.
RoutineRef OpenDiceInfoPopup(std::string_view templateName, Character& die, float delay, Node parent = {},
                             bool showBack = false);
void closeDiceInfo();

}  // namespace GameManager
