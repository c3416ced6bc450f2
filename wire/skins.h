// The bonuses of skins in battles. Each skin has basic values and gains for its level. Gains are written as "10*5#20*8": 5
// per level up to level 10, then 8.
#pragma once

#include "tables.h"

namespace wire {

enum class SkinDiceBuffType {
  CRITICAL,
  SPECIALSKILL_DAMAGE,
  CASTLE_ATTACK,
  CASTLE_ATTACKSPEED,
  GREATHALL_ATTACK,
  GREATHALL_ATTACKSPEED,
  DICE_DAMAGE,
  DICE_ASPEED,
  MAX,
};
using SkinStats = std::array<int, size_t(SkinDiceBuffType::MAX)>;

void addSkin(SkinStats& sums, const Tables& tables, int skin, int level);       // adds the skin's values at this level
void addSkinLevel(SkinStats& sums, const Tables& tables, int skin, int level);  // adds only the gains of this one level

// Returns what all skins of a kind of dice add to it: attack, attack in percent, speed. `levelOf` returns none for skins
// that the player doesn't own.
std::array<int, 3> skinsOfKind(const Tables& tables, int kind, const std::function<std::optional<int>(int skin)>& levelOf);

}  // namespace wire
