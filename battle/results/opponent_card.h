// A card about the opponent, opened from the result: name, dice, runes, and a comparison of both sides.
#pragma once
#include "battle/board/player.h"

Node CreateEnemyPopup(Node result, Ref<player> opponent, bool won, bool coop);
