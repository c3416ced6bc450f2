// Merge abilities that act away from the merged die. missilemanager runs them, so they end with the battle.
#pragma once
#include "battle/board/player.h"

Routine FireAssassinate(Ref<player> from, int tileindex, int seedIndex);  // takes a star from the other side, or gives one
Routine FireDragonSkill(bool isme, int stargrade, bool isAwake);
