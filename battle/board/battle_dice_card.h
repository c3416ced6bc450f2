// The card of a die: what it does and what it is worth now.
#pragma once
#include "engine/routine.h"
#include "ui/windows.h"

class Character;

namespace GameManager {

inline ProcessButton::Window DetialPopup{ProcessButton::Lasts::page};  // the open card; there is only one

// Without a parent it lies where the battle shows it.
RoutineRef OpenDiceInfoPopup(std::string_view templateName, Character& die, float delay, Node parent = {},
                             bool showBack = false);
void CloseDiceInfoPopup();

}  // namespace GameManager
