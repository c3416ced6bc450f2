// Calculates what a die is worth: its skill values, the pause between two attacks, and the damage of a shot.
#include "battle/base/explain.h"
#include "battle/base/kinds.h"
#include "battle/board/character.h"
#include "battle/enemies/monster.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/skin_data.h"
#include "engine/format.h"

using namespace GameDataManager;
using ProcessButton::SkinDiceBuffType;

namespace {

// GetValue switches on the number found under starRule; the other three hold the first column of a
// run, read at class - 1, level - 1 times, or stars - 1.
struct Columns {  // table columns of one value: by class, by power-up, by stars
  diceTemplate_ first, powerUp, starRule, firstStar;
};

// Damage has columns of its own. The skill columns form equal groups, so the distance from
// skill1_type to skill2_type, taken type - 1 times, leads from the first skill to any other. This
// needs skill1 to skill4 to be numbered 1 to 4 in the enum and the table columns to keep their
// order.
Columns columnsOf(Character::DiceValueType type) {
  using C = diceTemplate_;
  if (type == Character::DiceValueType::damage)
    return {C::damage1, C::damage_powerupvalue, C::damage_stargradeUpType, C::damage_stargradeUpValue1};
  const int group = (int(type) - 1) * (int(C::skill2_type) - int(C::skill1_type));
  return {C::skill1_value1 + group, C::skill1_powerupvalue + group, C::skill1_stargradeUpType + group,
          C::skill1_stargradeUpValue1 + group};
}

// Returns what the die's skin adds to its damage: "1" a fixed amount, "2" a percentage.
std::string_view skinAttackType(const Character& die) {
  return die.skin.index == 0 ? "" : cell(SkinDiceTemplate_::AttackType, die.skin.index);
}

}  // namespace

// Class columns start at class 1, so diceClass must be at least 1.
int Character::classValue(DiceValueType type) const { return number(columnsOf(type).first + (diceClass - 1), id); }

// Level 1 adds nothing: class value 100 with 10 per power-up gives 120 at level 3.
int Character::poweredValue(DiceValueType type) const {
  return classValue(type) + number(columnsOf(type).powerUp, id) * (powUplevel - 1);
}

// The star rule decides what the star bonus is a share of. With class value 100, powered value 120
// and a star value of 5000, rule 1 adds half of the class value and gives 170, while rule 2 adds
// half of the powered value and gives 180.
int Character::GetValue(DiceValueType type) const {
  if (type == DiceValueType::skill4 && kind() == dicekind::thor) return stargrade;
  const Columns columns = columnsOf(type);
  const int powered = poweredValue(type);
  const float star = number(columns.firstStar + (stargrade - 1), id) / 10000.f;
  switch (number(columns.starRule, id)) {
    case 0: return powered;
    case 1: return saturate<int>(star * float(classValue(type)) + float(powered));
    case 2: return powered + saturate<int>(star * float(powered));
    default: return -1;
  }
}

// Divides a pause by a speed rate, so a higher rate means a shorter pause. A die without a kind or
// an owner gets 0.
int Character::getattackspeed() const {
  if (id == 0) return 0;
  const auto owner = side();
  if (!owner) return 0;
  const int stars = std::max(stargrade, 1);
  const int base = number(diceTemplate_::attackspeed1 + (diceClass - 1), id);
  const int power = number(diceTemplate_::attackspeed_powerupvalue, id) * (powUplevel - 1);
  const int perStar = number(diceTemplate_::attackspeed_stargradeUpValue, id);

  // 10000 is normal speed, and the bonuses below use the same unit. A wind spirit in state 3
  // reaches 510000 with no other bonus, which is 51 times as fast.
  double rate = 10000;
  if (kind() == dicekind::falcon)
    rate += classValue(DiceValueType::skill1) + (number(diceTemplate_::skill1_powerupvalue, id) * power - 1);
  if (kind() == dicekind::liz && transformState == 2) rate += GetValue(DiceValueType::skill3);
  if (isWindSpirit(kind())) rate += transformState == 3 ? 500000 : transformState == 2 ? 100000 : 0;
  if (isSuper()) rate += GetValue(DiceValueType::skill2);

  const bool castle = cell(diceTemplate_::tribe, id) == "0";
  const auto skinBonus = castle ? SkinDiceBuffType::CASTLE_ATTACKSPEED : SkinDiceBuffType::GREATHALL_ATTACKSPEED;
  const double raised = rate + buff_attackspeed;
  // The rune bonus multiplies only the rate and the buff; skin, mastery and siro values are added
  // after it. From 12000, a rune bonus of 1000 gives 13200, and 800 from the rest makes 14000.
  const double total = raised + raised * (rune_AttackSpeedBonus / 10000.0) + owner->SkinStatValue[size_t(skinBonus)] +
                       skin.speedPer + owner->MasteryData_Normal[size_t(MasteryNormalType_::AtkSpd)] + buff_siroAtkSpd;
  // Stars divide the pause in whole numbers. Base 1000, two stars, 20 per star and power 40 give
  // 500 - 20 - 20 = 460.
  const int pause = base / stars - (stars - 1) * perStar - power / stars;
  const int interval = saturate<int>(pause / (total / 10000));
  // A pause of 0 stays 0; any other is raised to the table's minimum.
  return interval == 0 ? 0 : std::max(interval, number(systemDataTemplateID_::attackSpeedMax, 1));
}

// The bonus grows in steps because the division drops the remainder: with step 5, skill value 30
// and 12 counted shots it is 60.
int64_t Character::GetStackDamage(Ref<Monster> monster) {
  if (!monster) return 0;
  int step = 0;
  if (kind() == dicekind::photo_cannon) {
    step = number(systemDataTemplateID_::LazerAttackData, 1);
    // The cap is written back to the counter, so a long attack on one target stops gaining steps.
    lastattackcount = std::min(lastattackcount, number(systemDataTemplateID_::LazerAttackData, 2));
  } else if (isArchon(kind())) {
    step = number(systemDataTemplateID_::FlameAttackRangeData, 4);
  } else if (kind() == dicekind::balrog) {
    step = number(systemDataTemplateID_::BalrogAttackRangeData, 4);
  }
  return step == 0 ? 0 : int64_t(poweredValue(DiceValueType::skill1)) * (lastattackcount / step);
}

// Returns the bonus earned by earlier shots and only then counts this one, so the first shot at a
// new target gets none. It changes the die's state and must run once per shot.
int64_t Character::countShotAt(Ref<Monster> monster) {
  if (!monster) return 0;
  // Clearing the duration means that a boss inherits no count from another target.
  if (monster->isBoss()) fFlameMaxRangeDuration = 0;
  int64_t stack = 0;
  if (monster->indexid == LastTartgetIndexID || fFlameMaxRangeDuration > 0) stack = GetStackDamage(monster);
  else lastattackcount = 0;
  LastAttackObj = monster->node();
  LastTartgetIndexID = monster->indexid;
  ++lastattackcount;
  return stack;
}

// For ancient_warrior the skill value is the whole factor: 30000 triples the damage. For tungguri
// each link after the first adds to 1, so 2000 with three links gives 1.4.
float Character::damageFactor(Ref<Monster> monster) const {
  if (kind() == dicekind::ancient_warrior && monster && monster->isBoss())
    return classValue(DiceValueType::skill1) / 10000.f;
  if (kind() == dicekind::tungguri)
    return 1 + poweredValue(DiceValueType::skill1) / 10000.f * float(int(tunguriLinklist.size()) - 1);
  return 1;
}

// Applies the rules of the die's kind to the damage of a shot.
int64_t Character::baseDamage(Node target, int64_t base) const {
  const auto battle = BattleManager::instance;
  const auto owner = side();
  // The bonus grows with unspent SP: skill value 500 and 200 SP add 10.
  if (kind() == dicekind::praying_priest || kind() == dicekind::rete) {
    const int sp = battle->isLive() ? owner->serverSP : owner->sp_mysp;
    return base + saturate<int64_t>(poweredValue(DiceValueType::skill1) / 10000.f * float(sp));
  }
  if (kind() == dicekind::Eizik && target) {
    const float reach = TransformDistance(float(GetValue(DiceValueType::skill2)));
    const float away = distance(node().parent().world(), target.world());
    // The bonus is proportional to the distance: half the reach adds half the skill value, and
    // beyond the reach it keeps growing.
    return reach > 0 ? base + saturate<int64_t>(away / reach * float(GetValue(DiceValueType::skill1))) : base;
  }
  if (isKenji(kind())) {
    const int64_t combo = owner->Kenji_ComboCount;
    // Each combo step adds more than the one before: skill value 10 at combo 4 adds 10 * (1 + 2 +
    // 3 + 4) = 100.
    return base + GetValue(DiceValueType::skill1) * combo * (combo + 1) / 2;
  }
  if (kind() == dicekind::straight) {
    const int maxDamage = battle->isLive() ? parseInt(owner->totalCriticalDamage) : playerinfo::GetTotalCriticalDamage();
    const int drawn = battle->getrandomnumber(seedtileindex, saturate<int>(double(base)), maxDamage);
    GameManager::explain(node().world(), "[FF0000]{0} to {1}: {2}[-]", base, maxDamage, drawn);
    return drawn;
  }
  return base;
}

int Character::skinDamage() const { return skinAttackType(*this) == "1" ? skin.attack : 0; }

// Returns the damage bonus of the castle and the skin collection. Only duels have this bonus.
int Character::castleAndSkinBonus() const {
  if (!BattleManager::instance->isDuel()) return 0;
  const auto owner = side();
  const bool castle = cell(diceTemplate_::tribe, id) == "0";
  const auto skins = castle ? SkinDiceBuffType::CASTLE_ATTACK : SkinDiceBuffType::GREATHALL_ATTACK;
  return owner->SkinStatValue[size_t(skins)] + owner->castleAttackBonus(id);
}

// The sum is in ten-thousandths, so 2500 means a quarter more damage. A fixed skin bonus is left
// to skinDamage.
int Character::damageBonus() const {
  int bonus = buff_attackdamage + rune_attackBonus;
  if (skinAttackType(*this) == "2") bonus += skin.attackPer;
  if (isSiro(kind())) bonus += buff_siroAtk;
  const auto owner = side();
  if (!owner) return bonus;
  bonus += owner->MasteryData_Normal[size_t(MasteryNormalType_::Atk)] + castleAndSkinBonus();
  for (const auto special : {MasterySpecialType_::StargradeAddDmg_1_To_4, MasterySpecialType_::StargradeAddDmg_5_To_7}) {
    const auto& [lowest, highest, added, unused] = owner->MasteryData_Special[size_t(special)];
    if (lowest <= stargrade && stargrade <= highest) bonus += added;
  }
  return bonus;
}

// Base 100, stack 20 and a bonus of 2500 give 150 when the other factors are 1. A critical hit is
// applied last, so it multiplies all of these. Each call also counts a shot through countShotAt,
// so it can't serve as a mere preview.
int64_t Character::getdamage(Node target, int64_t base, bool isCri) {
  const auto owner = side();
  if (!owner) return 0;
  const auto monster = target.get<Monster>();
  const int64_t stack = countShotAt(monster);
  base = baseDamage(target, base) + skinDamage();

  const float raw = damageFactor(monster) * float(base + stack);
  float catFactor = 1;
  if (isSiro(kind())) catFactor += GetValue(DiceValueType::skill1) / 10000.f * float(owner->Siro_ComboCount);
  float damage = raw * catFactor * (float(damageBonus()) / 10000 + 1) * (1 - owner->fAI_PaneltyTotalDamage);
  if (isCri) damage = CalculrateCriticalDamage(damage);
  // Rounding up keeps a small positive hit from becoming 0.
  return saturate<int64_t>(std::ceil(damage));
}

// The percentage replaces the damage instead of adding to it: 250 turns 80 into 200.
float Character::CalculrateCriticalDamage(float damage) const {
  const auto owner = side();
  if (!owner) return damage;
  const int percent = parseInt(owner->totalCriticalDamage) + owner->SkinStatValue[size_t(SkinDiceBuffType::CRITICAL)];
  float critical = float(percent) / 100 * damage;
  if (kind() == dicekind::straight) {
    const float ratio = float(number(systemDataTemplateID_::straight_CriticalDamage_Ratio, 1)) / 10000;
    critical *= ratio;
    GameManager::explain(node().world() + Vec2{0, 0.2f}, "[FF0000]critical damage x {0:N0}%[-]", ratio * 100);
  }
  return critical + float(owner->MasteryData_Normal[size_t(MasteryNormalType_::CriDmg)]);
}
