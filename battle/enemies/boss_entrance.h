// How a boss comes: it grows at the respawn point while the spirits of the fallen feed it, then steps onto the path.
#pragma once
#include "engine/component.h"

Routine BossHPIncreaseReaction(Node boss, bool isme);
