#include "rune_bonus.h"

#include "core/game_data.h"
#include "core/playerinfo.h"
#include "engine/format.h"
#include "wire/runes.h"

using namespace GameDataManager;

void ProcessButton::SetRunePlaneBonusStat_Type(std::string_view group, int& attack, int& critical, int& speed) {
  const auto bonus = wire::runeBonus(tables(), group);
  attack += bonus[0];
  critical += bonus[1];
  speed += bonus[2];
}

float ProcessButton::shareOfBuff(int row, int level) {
  using enum BigRuneBuffTypeTemplate_;
  const float base = float(number(BuffValue1, row)) / 10000;
  return base + base * (float(level * number(BuffLvAddValue1, row)) / 10000);
}

float ProcessButton::getRuneSpecialSkillAddDamagePercent(std::string_view group) {
  const auto* big = playerinfo::inventory_BigRune.find(readInt(split(group, '#')[0]).value_or(0));
  const int row = big ? parseInt((*big)[playerinfo::ST_Inventory_BigRune::id]) : 0;
  return wire::runesForSkills(tables(), group, row) / 100;
}
