// Monsters: their life, how they move, what slows them down, and how they die.
#include "battle/weapons/collision_object.h"
#include "battle/weapons/missile.h"
#include "tests/modes_local/field_test.h"

using namespace GameDataManager;
using M = monsterTemplate_;
using bufftype = BattleManager::bufftype;

namespace {

struct Monsters : FieldTest {
  static constexpr Color colour{1, 2, 3};
};

TEST_F(Monsters, GetMoreHPWithEachSpawnAndWave) {
  const auto monsters = monstergenerate::instance;
  const int row = *rowWith(M::MonsterGroup, "1");
  change({{M::HPRatio, row, "10000"},
          {M::HPRatio, row + 1, "25000"},
          {M::HPRatio, row + 3, "5000"},
          {M::Spawn_Increase_HP, row, "10#20"},
          {M::Default_DropSP, row, "10"},
          {M::SP_Interval_Wave, row, "5"},
          {M::Wave_Increase_SP, row, "2"},
          {M::Max_SP, row, "20"}});
  monsters->WaveDefaultHP = 100;
  struct Case {
    int wave, count, offset;
    int64_t hp;
  };
  for (const auto& [wave, count, offset, hp] :
       {Case{1, 1, 0, 100}, {1, 2, 0, 110}, {1, 2, 1, 275}, {2, 1, 0, 120}, {9, 3, 0, 160}, {3, 1, 3, 15000}}) {
    monsters->WaveCount = wave;
    EXPECT_EQ(monsters->CalculateHP(offset, count), hp) << "wave " << wave;
  }
  for (const auto& [wave, sp] : {std::pair(1, 10), {5, 10}, {6, 12}, {26, 20}, {90, 20}}) {
    monsters->WaveCount = wave;
    EXPECT_EQ(monsters->CalculateSP(0), sp) << "wave " << wave;
  }
}

TEST_F(Monsters, WalkTheirPathAndTakeALife) {
  const auto monster = send(1, 1000);
  const int lives = side().hp;
  const auto& path = side().loadpoint;
  const float length = distance(path[0], path[1]) + distance(path[1], path[2]) + distance(path[2], path[3]);
  const float pace = float(monster->kind.speed) * 0.1f;
  run(length / pace * 0.98f);
  EXPECT_EQ(monster->movetype, 3);
  EXPECT_EQ(side().hp, lives);
  run(length / pace * 0.04f);
  EXPECT_EQ(side().hp, lives - 1);
  EXPECT_FALSE(monster->isfield);
  EXPECT_FALSE(monster->node().shown());
  EXPECT_TRUE(monstergenerate::instance->targets(true).empty());
}

TEST_F(Monsters, ShowTheCurrentLayerOfTheirHP) {
  const Color last{1, 1, 1}, second{2, 2, 2}, third{3, 3, 3};
  const auto monster = send(1, 250);  // not divisible by the three layers
  change({{MonsterHPBarTemaplate_::HPBarSeparate, monster->kind.iHPBar, "0"},
          {MonsterHPBarTemaplate_::HPBarCount, monster->kind.iHPBar, "3"},
          {MonsterHPBarTemaplate_::LastHPRGB1, monster->kind.iHPBar, "1#1#1"},
          {MonsterHPBarTemaplate_::LastHPRGB2, monster->kind.iHPBar, "2#2#2"},
          {MonsterHPBarTemaplate_::LastHPRGB3, monster->kind.iHPBar, "3#3#3"}});
  monster->PrefabOnOff(1, true);
  const auto front = monster->node().find("GageBase/Current_Gage").get<Sprite>();
  for (const auto& [hp, colour, fill] : {std::tuple{250, third, 1.f}, {167, second, 83 / 84.f}, {42, last, 0.5f}}) {
    monster->hp = hp;
    monster->SetHPBar();
    EXPECT_EQ(front->color(), colour) << hp;
    EXPECT_FLOAT_EQ(front->fill(), fill) << hp;
    EXPECT_EQ(monster->node().shown("GageBase/Next_Gage"), colour != last) << hp;
  }
}

TEST_F(Monsters, SlowingIsLimitedByKind) {
  const auto monster = send(1, 1000);
  monster->kind.speed = 6000;
  monster->kind.iceSlowMax = 6000;
  monster->kind.totalSlowMax = 0.7f;
  struct Case {
    int ice, field;
    float share;
  };
  for (const auto& [ice, field, share] :
       {Case{0, 0, 1}, {2000, 0, 0.8f}, {9000, 0, 0.4f}, {2000, 5000, 0.4f}, {9000, 9000, 0.3f}, {0, 10000, 0}}) {
    monster->buff_list.clear();
    if (ice) monster->addbuffsum({.id = bufftype::ice, .value1 = ice, .isme = true});
    monster->fieldobjslow = field;
    const float before = monster->totalwork;
    monster->move();
    EXPECT_NEAR(monster->totalwork - before, 10 * share, 0.01f) << ice << " ice, " << field << " field";
  }
}

TEST_F(Monsters, DebuffsWorkAndEnd) {
  const auto monster = send(1, 1000);
  for (const int value : {300, 400})  // the second one has no effect
    monster->addbuff({.id = bufftype::poison, .value1 = value, .tick = 1000, .duration = 3000, .isme = true});
  monster->addbuff({.id = bufftype::Weaken, .value1 = 5000, .duration = 500, .isme = true});
  monster->Damaged({.diceID = 1, .damage = 100, .DamageColor = colour});
  EXPECT_EQ(monster->hp, 850);
  run(0.6f);
  EXPECT_FALSE(monster->existbuff(bufftype::Weaken));
  run(0.5f);
  EXPECT_EQ(monster->hp, 550);
  const Vec2 place = monster->node().position();
  monster->Stun(0.5f, true);
  monster->Stun(5, true);
  run(0.4f);
  EXPECT_EQ(monster->node().position(), place);
  run(0.2f);
  EXPECT_NE(monster->node().position(), place);
}

TEST_F(Monsters, AKillPaysOnceAndRemovesProjectiles) {
  const int before = side().sp_mysp, theirs = monstergenerate::instance->iSpawnStackCount_you;
  const auto monster = send(1, 100);
  const auto die = put(0, dicekind::firelizard);
  die->fireMissile(monster->node(), {.damage = 10});
  monster->Damaged({.diceID = 1, .damage = std::numeric_limits<int64_t>::max(), .isCri = true, .DamageColor = colour});
  EXPECT_EQ(side().sp_mysp, before + 10);
  // The killed monster is sent to the opponent.
  EXPECT_EQ(monstergenerate::instance->iSpawnStackCount_you, theirs + 1);
  monster->Damaged({.diceID = 1, .damage = 100, .isCri = true, .DamageColor = colour});  // a dead monster pays only once
  EXPECT_EQ(side().sp_mysp, before + 10);
  run(1);
  for (const Node shot : missilemanager::instance->MissilePoolList()) EXPECT_FALSE(shot.get<Missile>()->isLife);
}

TEST_F(Monsters, MinesAndFieldsAffectMonstersOnThePath) {
  const auto lay = [&](const char* name, dicekind kind, Vec2 at, int64_t damage) {
    const auto ground = ObjectPoolManager::instance->GetPrefab(name, side().monsterZone().world()).get<CollisionObject>();
    ground->FireInstall({.hit = {.diceID = int(kind), .damage = damage}, .to = at, .duration = 20});
    return ground;
  };
  const auto monster = send(1, 1000);
  monster->kind.speed = 600;
  const auto mine = lay("Mine_lv01", dicekind::stunky, {0, 60}, 100);
  run(0.4f);
  EXPECT_EQ(monster->hp, 1000);
  run(1);
  EXPECT_EQ(monster->hp, 900);
  EXPECT_FALSE(mine->isLife);
  EXPECT_FALSE(mine->node().shown());
  const auto field = lay("StopField_lv01", dicekind::shield_knight, monster->node().position() + Vec2{0, 60}, 0);
  run(2);
  const Vec2 held = monster->node().position();
  lay("SlowField_lv01", dicekind::sphinx, held, 500);
  run(1);
  EXPECT_EQ(monster->node().position(), held) << "the weaker field must not replace the stronger one";
  field->isLife = false;
  run(0.5f);
  EXPECT_NE(monster->node().position(), held);

  const auto thrown = CollisionObject::lay(
      "StopField_lv01",
      {.hit = {.diceID = int(dicekind::shield_knight)}, .from = {300, 0}, .to = {0, 300}, .duration = 1, .speed = 30});
  ASSERT_TRUE(runUntil([&] { return thrown->fSpeed == 0; }, 10));
  run(0.9f);
  EXPECT_TRUE(thrown->isLife) << "its lifetime must start when it lands";
  run(0.2f);
  EXPECT_FALSE(thrown->isLife);
}

}  // namespace
