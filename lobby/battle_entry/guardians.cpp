#include "guardians.h"

#include "core/game_data.h"
#include "core/playerinfo.h"
#include "engine/format.h"

using namespace GameDataManager;

// Each evolution stage adds its gain for every level that the equipment has climbed in it.
int ProcessButton::GetGuardianAddAbilityStat(int guardianId, int stat) {
  using Field = playerinfo::ST_Inventory_GuardianInfo;
  using C = GuardianEnchant_;
  const auto* guardian = playerinfo::inventory_Guardian.find(guardianId);
  if (!guardian) return 0;
  const auto owned = [&](Field first) { return parseInt((*guardian)[int(first) + stat]); };
  const int evolution = owned(Field::EQUIP_EVOLUTION1), type = owned(Field::EQUIP_TYPE1), level = owned(Field::EQUIP_LEVEL1);
  int sum = 0;
  for (int row = 1; row < rows(Table::GuardianEnchant) && !cell(C::index, row).empty(); ++row) {
    if (number(C::guardianIndex, row) != guardianId || number(C::equipType, row) != type || number(C::evolution, row) > evolution) continue;
    const int start = number(C::startLevel, row), end = number(C::endLevel, row);
    sum += number(C::lvUpDamage + stat, row) * (std::min(level, end) - start);
  }
  return sum;
}
