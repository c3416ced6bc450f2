// The scene of the lobby and all battles. Only one battle exists at a time; its managers and its mode are destroyed with it.
#pragma once
#include "battle/base/battle_manager.h"
#include "ui/screens.h"

namespace mainScene {

void open();                                       // creates what is missing
Node newBattle(const char* mode);                  // replaces the managers and the mode; returns the new mode
void startBattle(BattleManager::battletype mode);  // opens its screen, and begins when both sides are ready
void closeBattle(ProcessButton::UI_STATE next = ProcessButton::UI_STATE::lobby);  // removes its screen and opens `next`

}  // namespace mainScene
