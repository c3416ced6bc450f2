// Stands in for the lobby's buttons until it is built: begins a battle with all that must come before it.
#pragma once
#include "lobby/shell/screens.h"

void enterBattle(ProcessButton::UI_STATE battle);   // none: the little battle that will play behind the lobby
