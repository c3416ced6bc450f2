// The scene of lobby and battles, of which one plays at a time. Its managers and its mode live as long as it does.
#pragma once
#include "battle/base/battle_manager.h"
#include "ui/screens.h"

namespace mainScene {

void open();                                       // makes what is not there yet
Node newBattle(const char* mode);                  // whose managers and mode begin afresh; returns the mode
void startBattle(BattleManager::battletype mode);  // its screen, its set-up, and the curtain once both sides are there
void closeBattle(ProcessButton::UI_STATE next = ProcessButton::UI_STATE::lobby);  // and back to where it was entered

}  // namespace mainScene
