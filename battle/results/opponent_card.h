// The opponent's card behind a result: who they are, their dice and runes, and how both sides compare.
#pragma once
#include "battle/board/player.h"

Node CreateEnemyPopup(Node result, Ref<player> opponent, bool won, bool coop);
