// What the merge of some dice sets off across both boards. The manager of projectiles runs it, which ends with the battle.
#pragma once
#include "battle/board/player.h"

Routine FireAssassinate(Ref<player> from, int tileindex, int seedIndex);  // takes a star from the other side, or gives one
Routine FireDragonSkill(bool isme, int stargrade, bool isAwake);
