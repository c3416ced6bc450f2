// What skins add to battles: each its basic values and, with its level, gains written as "10*5#20*8": 5 a level up to 10,
// then 8.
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

void addSkin(SkinStats& sums, const Tables& tables, int skin, int level);       // at its level
void addSkinLevel(SkinStats& sums, const Tables& tables, int skin, int level);  // what that level alone brings

// What all skins of a kind of dice add to it: attack, attack in percent, speed. Only those that the player owns have a
// level.
std::array<int, 3> skinsOfKind(const Tables& tables, int kind, const std::function<std::optional<int>(int skin)>& levelOf);

}  // namespace wire
