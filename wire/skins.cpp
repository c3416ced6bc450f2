#include "skins.h"

#include "engine/format.h"
#include "record.h"

namespace wire {
namespace {

using namespace columns;
using enum SkinDiceTemplate_;

struct Gain {
  int upTo, value;
};

std::vector<Gain> read(std::string_view gains) {
  std::vector<Gain> list;
  if (gains == "0") return list;
  for (const auto entry : record::list(gains, '#')) {
    const auto parts = split(entry, '*');
    if (parts.size() < 2) throw std::runtime_error("a gain needs a level and a value: " + std::string(gains));
    list.push_back({parseInt(parts[0]), parseInt(parts[1])});
  }
  return list;
}

int sumOfGains(int level, std::string_view gains) {
  const auto list = read(gains);
  if (list.empty()) return 0;
  int sum = 0;
  size_t at = 0;
  for (int step = 2; step <= level; ++step) {
    if (list[at].upTo < step && at + 1 < list.size()) ++at;
    sum += list[at].value;
  }
  return sum;
}

int gainAt(int level, std::string_view gains) {
  int value = 0;
  for (const Gain& gain : read(gains)) {
    value = gain.value;
    if (gain.upTo >= level) break;
  }
  return value;
}

int valueAt(const Tables& tables, int skin, int level, SkinDiceTemplate_ base, SkinDiceTemplate_ gains) {
  return int(tables.number(base, skin)) + sumOfGains(level, tables.cell(gains, skin));
}

// Adds the result of `valueOf` for each pair of columns: a basic value and its gains.
template <class ValueOf>
void add(SkinStats& sums, const Tables& tables, int skin, ValueOf valueOf) {
  using enum SkinDiceBuffType;
  const auto sum = [&](SkinDiceBuffType to, SkinDiceTemplate_ base, SkinDiceTemplate_ gains) {
    sums[size_t(to)] += valueOf(base, gains);
  };
  const bool castle = tables.number(Tribetype, skin) == 0;
  sum(CRITICAL, CriticalDamage, CriticalDamage_Up);
  sum(SPECIALSKILL_DAMAGE, SpecialSkillDamage, SpecialSkillDamage_Up);
  sum(castle ? CASTLE_ATTACK : GREATHALL_ATTACK, TribeAttack, TribeAttack_Up);
  sum(castle ? CASTLE_ATTACKSPEED : GREATHALL_ATTACKSPEED, TribeAttackSpeed, TribeAttackSpeed_Up);
  sum(DICE_DAMAGE, AttackValue, AttackValueUp);
  sum(DICE_ASPEED, ASpeedValue, ASpeedValueUp);
}

}  // namespace

void addSkin(SkinStats& sums, const Tables& tables, int skin, int level) {
  add(sums, tables, skin,
      [&](SkinDiceTemplate_ base, SkinDiceTemplate_ gains) { return valueAt(tables, skin, level, base, gains); });
}

void addSkinLevel(SkinStats& sums, const Tables& tables, int skin, int level) {
  add(sums, tables, skin,
      [&](SkinDiceTemplate_, SkinDiceTemplate_ gains) { return gainAt(level, tables.cell(gains, skin)); });
}

std::array<int, 3> skinsOfKind(const Tables& tables, int kind, const std::function<std::optional<int>(int skin)>& levelOf) {
  std::array<int, 3> sums{};
  for (const auto text : split(tables.cell(diceTemplate_::SkinIndex, kind), '#')) {
    const int skin = readInt(text).value_or(0);
    const auto level = levelOf(skin);
    if (!level) continue;
    const int64_t type = tables.number(AttackType, skin);
    if (type == 1 || type == 2) sums[size_t(type - 1)] += valueAt(tables, skin, *level, AttackValue, AttackValueUp);
    sums[2] += valueAt(tables, skin, *level, ASpeedValue, ASpeedValueUp);
  }
  return sums;
}

}  // namespace wire
