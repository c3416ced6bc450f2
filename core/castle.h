// The castle and the great hall: what their levels add to battles. Castle types are "0" and "1".
#pragma once
#include "wire/goods.h"

namespace ProcessButton {

// Wave * 10 + kind of buff (playerinfo::castleBuff) -> its sum, for a castle type at a level.
std::map<int, int> getCastleBuff(std::string_view castle, int level);

// Its lines as players read them, and what the next level adds.
std::string getCastleBuffText(std::string_view castle, int level, bool withNext = true);

// The way to the next level.
struct CastleStep {
  bool isLast = false, isEvolution = false;
  int material = 0;  // goods
  int64_t owned = 0, price = 0;
  bool affordable() const { return !isLast && owned >= price; }
};
int castleLevel(int type);
CastleStep nextCastleStep(int type);
bool isStillOfUse(wire::goodsType goods);  // or it only serves castles that are at their highest level

int addCastleBuff(std::string_view castle, int level);                             // the attack alone, from all waves
std::string CastleSpriteName(std::string_view castle, std::string_view castleLV);  // an empty level: the account's

}  // namespace ProcessButton
