// The castle and the great hall: their levels, and the bonuses in battles. The castle has type "0", the great hall "1".
#pragma once
#include "wire/goods.h"

namespace ProcessButton {

// Returns the sum of each buff that a castle type has at a level. The keys are wave * 10 + playerinfo::castleBuff.
std::map<int, int> getCastleBuff(std::string_view castle, int level);

// Returns the buffs as text for the player, one per line, with what the next level adds.
std::string getCastleBuffText(std::string_view castle, int level, bool withNext = true);

// The next level and its price.
struct CastleStep {
  bool isLast = false, isEvolution = false;
  int material = 0;  // a wire::goodsType
  int64_t owned = 0, price = 0;
  bool affordable() const { return !isLast && owned >= price; }
};
int castleLevel(int type);
CastleStep nextCastleStep(int type);
bool isStillUseful(wire::goodsType goods);  // false for materials of castles that are at their highest level

int addCastleBuff(std::string_view castle, int level);                             // the attack buffs of all waves together
std::string CastleSpriteName(std::string_view castle, std::string_view castleLV);  // empty castleLV: the player's own level

}  // namespace ProcessButton
