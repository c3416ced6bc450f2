#include "guardians.h"

#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/format.h"

using namespace GameDataManager;

namespace ProcessButton {
namespace {

using Field = playerinfo::ST_Inventory_GuardianInfo;
using C = GuardianEnchant_;

int fieldOf(int guardian, Field first, int piece = 0) {
  const auto* row = playerinfo::inventory_Guardian.find(guardian);
  return row ? readInt((*row)[int(first) + piece]).value_or(0) : 0;
}

}  // namespace

GuardianPiece::GuardianPiece(int guardianId, int piece)
    : level(fieldOf(guardianId, Field::EQUIP_LEVEL1, piece)),
      step(GetGuardianEnchanceIndex(guardianId, fieldOf(guardianId, Field::EVOLUTION),
                                    fieldOf(guardianId, Field::EQUIP_TYPE1, piece))) {}
int GuardianPiece::start() const { return number(C::startLevel, step); }
int GuardianPiece::end() const { return number(C::endLevel, step); }

std::string guardianName(int guardianId) {
  return TextManager::GetString("GUARDIAN_" + std::string(cell(GuardianTemplate_::name, guardianId)));
}

// Each evolution has its own gain per level of the equipment. Returns the sum over all levels reached.
int GetGuardianAddAbilityStat(int guardianId, int stat) {
  if (!playerinfo::inventory_Guardian.contains(guardianId)) return 0;
  const int evolution = fieldOf(guardianId, Field::EQUIP_EVOLUTION1, stat),
            type = fieldOf(guardianId, Field::EQUIP_TYPE1, stat);
  const int level = fieldOf(guardianId, Field::EQUIP_LEVEL1, stat);
  int sum = 0;
  for (const int row : filledRows(C::index)) {
    if (number(C::guardianIndex, row) != guardianId || number(C::equipType, row) != type ||
        number(C::evolution, row) > evolution)
      continue;
    const int start = number(C::startLevel, row), end = number(C::endLevel, row);
    sum += number(C::lvUpDamage + stat, row) * (std::min(level, end) - start);
  }
  return sum;
}

std::string GetAddAbilityString(int stat) {
  constexpr std::array keys{"UI_DiceRuneStatPopUp_Summary_ATK", "UI_DiceRuneStatPopUp_Summary_ATKSPD",
                            "UI_DiceRuneStatPopUp_Summary_CRI"};
  return TextManager::GetString(keys.at(size_t(stat)));
}

namespace {

double guardianStat(int guardianId, int stat, int bonus) {
  const int raw = number(GuardianTemplate_::damage + stat, guardianId);
  return stat == 0 ? raw + bonus : stat == 1 ? 1000.0 / std::max(raw - bonus, 1) : (raw + bonus) / 100.0;
}

std::string statNumber(int stat, double value) { return formatText(stat == 0 ? "{0:N0}" : "{0:F2}", value); }

}  // namespace

std::string guardianStatText(int guardianId, int stat, int bonus) {
  return GetAddAbilityString(stat) + " " + statNumber(stat, guardianStat(guardianId, stat, bonus));
}

std::string guardianGain(int guardianId, int stat, int bonus, int newBonus) {
  return "+" + statNumber(stat, guardianStat(guardianId, stat, newBonus) - guardianStat(guardianId, stat, bonus));
}

double guardianDamagePerSecond(int guardianId) {
  const auto stat = [=](int index) { return guardianStat(guardianId, index, GetGuardianAddAbilityStat(guardianId, index)); };
  return stat(0) * stat(1) * (1 + stat(2) / 100 * (guardianCriticalHit - 1));
}

}  // namespace ProcessButton
