// Values of dice, the pause between two attacks, and the damage of a shot.
#include "battle/board/battle_dice_card.h"
#include "battle/weapons/missile.h"
#include "core/skin_data.h"
#include "tests/modes_local/field_test.h"

using namespace GameDataManager;
using C = diceTemplate_;
using Type = Character::DiceValueType;

namespace {

struct Values : FieldTest {};

TEST_F(Values, TheTableDecidesHowStarsRaiseAValue) {
  const auto die = put(0, dicekind::firelizard, 2);
  die->powUplevel = 3;
  for (const auto& [rule, value] : {std::pair(0, 120), {1, 170}, {2, 180}, {3, -1}}) {
    change({{C::damage1, 1, "100"},
            {C::damage_powerupvalue, 1, "10"},
            {C::damage_stargradeUpType, 1, std::to_string(rule)},
            {C::damage_stargradeUpValue1 + 1, 1, "5000"}});
    EXPECT_EQ(die->GetValue(Type::damage), value) << "rule " << rule;
  }
}

TEST_F(Values, StarsAndBuffsRaiseAttackSpeedUpToALimit) {
  change(
      {{C::attackspeed1, 1, "1000"}, {C::attackspeed_powerupvalue, 1, "100"}, {C::attackspeed_stargradeUpValue, 1, "20"}});
  const auto die = put(0, dicekind::firelizard);
  struct Case {
    int stars, level, buff, rune, pause;
  };
  for (const auto& [stars, level, buff, rune, pause] : {Case{1, 1, 0, 0, 1000},
                                                        {2, 1, 0, 0, 480},
                                                        {1, 3, 0, 0, 800},
                                                        {1, 1, 10000, 0, 500},
                                                        {1, 1, 0, 2500, 800},
                                                        {7, 5, 900000, 0, 0},
                                                        {7, 1, 10000, 0, 100}}) {
    die->stargrade = stars, die->powUplevel = level, die->buff_attackspeed = buff, die->rune_AttackSpeedBonus = rune;
    EXPECT_EQ(die->getattackspeed(), pause) << stars << " stars, level " << level;
  }
  EXPECT_EQ(put(1, dicekind::elf_commander)->getattackspeed(), 0);
}

TEST_F(Values, ADoubleAttackIsNeverTriple) {
  const auto die = put(0, dicekind::firelizard);
  send(1, 1'000'000'000);
  die->buff_DoubleAttackRate = 10000;
  const int before = die->TotalAttackCount;
  run(1.5f * float(die->getattackspeed()) / 1000);
  EXPECT_EQ(die->TotalAttackCount, before + 2);
}

TEST_F(Values, SkinsRaiseCriticalDamage) {
  const auto die = put(0, dicekind::firelizard);
  side().totalCriticalDamage = "160";
  const int64_t plain = die->getdamage({}, 1000, true);
  side().SkinStatValue[size_t(ProcessButton::SkinDiceBuffType::CRITICAL)] = 80;
  EXPECT_EQ(die->getdamage({}, 1000, true), plain * 3 / 2);
}

// Each ability counts as a fixed amount of extra base damage.
TEST_F(Values, CombosSPAndRepeatedHitsRaiseDamage) {
  const auto damageOf = [&](const Ref<Character>& die, int64_t base) { return die->getdamage({}, base, false); };
  const auto warrior = put(0, dicekind::Kenji), priest = put(1, dicekind::praying_priest);
  side().sp_mysp = 0;
  const int64_t combo = damageOf(warrior, 1000 + 6 * warrior->GetValue(Type::skill1));
  side().Kenji_ComboCount = 3;
  EXPECT_EQ(damageOf(warrior, 1000), combo);

  const int64_t rich = damageOf(priest, 1000 + int64_t(float(priest->classValue(Type::skill1)) / 10000 * 500));
  side().sp_mysp = 500;
  EXPECT_EQ(damageOf(priest, 1000), rich);

  const auto lighthouse = put(2, dicekind::photo_cannon);
  const auto monster = send(1, 1000000);
  lighthouse->lastattackcount = 1000;
  const int maxHits = number(systemDataTemplateID_::LazerAttackData, 2),
            step = number(systemDataTemplateID_::LazerAttackData, 1);
  EXPECT_EQ(lighthouse->GetStackDamage(monster), int64_t(lighthouse->classValue(Type::skill1)) * (maxHits / step));
}

TEST_F(Values, InLiveDuelsACastleRaisesAllValuesExceptTimes) {
  BattleManager::instance->battle_type = BattleManager::battletype::pvp;
  const auto die = put(0, dicekind::witch_toad);  // its skills are poison damage, interval and duration
  die->fireMissile(send(1, 1000)->node(), {.damage = 1000, .skills = {1000, 1000, 0, 0}});
  const auto shot = missilemanager::instance->MissilePoolList().back().get<Missile>();
  EXPECT_GT(shot->hit.damage, 1000);
  EXPECT_EQ(shot->skill1Value, shot->hit.damage);
  EXPECT_EQ(shot->skill2Value, 1000);
}

TEST_F(LocalBattleTest, TheInfoCardShowsTheValuesInThisBattle) {
  using enum BattleManager::battletype;
  playerinfo::Data_int[ST_characterdata_int::castleLv] = 50;
  const auto cardOf = [](Character& die) {
    GameManager::closeDiceInfo();
    GameManager::OpenDiceInfoPopup("Combat/DiceBigStat", die, 0);
    return Node(GameManager::DetialPopup);
  };
  for (const auto mode : {single, coop_ai}) {
    begin(mode, 1);
    ASSERT_TRUE(runUntil([] { return monstergenerate::instance->WaveCount == 1; }, 20));
    const auto die = GetPlayerbyBattle(true)->place(0, {int(dicekind::jegallyang), 1, 1, 1}, false);
    for (const int wave : {1, 20}) {
      monstergenerate::instance->WaveCount = wave;
      EXPECT_EQ(cardOf(*die).textOf("StatGrid/Attack/Label"),
                std::to_string(die->getdamage({}, die->GetValue(Type::damage), false)))
          << int(mode) << " wave " << wave;
      const Node stats = GameManager::DetialPopup.find("StatGrid");
      const auto shown = [&](const char* row) { return std::stod(stats.textOf(row + std::string("/Label"))); };
      EXPECT_NEAR(shown("DPS"), shown("Attack") * shown("AttackSpeed"), shown("Attack") / 100);
    }
    const auto honeypot = GetPlayerbyBattle(true)->place(1, {int(dicekind::sphinx), 1, 5, 1}, false);
    EXPECT_NE(cardOf(*honeypot).textOf("DiceType/SkillDesc/SkillDesc").find("Every 7 s"), std::string::npos)
        << "must include the effect of the power-ups: without them, it is 9 s";
  }
}

}  // namespace
