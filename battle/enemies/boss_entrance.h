// Brings in a boss: a trail flies to the start of the path, the boss appears there, fills its HP and starts to walk.
#pragma once
#include "engine/component.h"

Routine BossHPIncreaseReaction(Node boss, bool isme);
