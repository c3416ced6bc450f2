// The scene of lobby and battles: its managers live as long as the scene, and one battle plays at a time.
#pragma once
#include "battle/board/battle_manager.h"
#include "ui/screens.h"

namespace mainScene {

void open();                                       // makes what is not there yet
void startBattle(BattleManager::battletype mode);  // its screen, its set-up, and the curtain once both sides are there
void closeBattle(ProcessButton::UI_STATE next = ProcessButton::UI_STATE::lobby);  // and back to where it was entered

}  // namespace mainScene
