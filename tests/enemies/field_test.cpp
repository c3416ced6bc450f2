// Objects on the monsters' path, projectiles, and cleaning up after both.
#include "tests/modes_local/field_test.h"
#include "battle/weapons/collision_object.h"
#include "battle/weapons/missile.h"

namespace {

struct Field : FieldTest {
  void SetUp() override {
    FieldTest::SetUp();
    BattleManager::instance->isFirstBoss = false;
  }
  // Sends a monster that doesn't move; a boss can cast at once.
  Ref<Monster> send(int kind, bool isme = true) const {
    const auto monster = FieldTest::send(kind, 1000, isme);
    monster->kind.speed = 0;
    monster->kind.skill.startDelay = 0;
    return monster;
  }
  static Ref<CollisionObject> lay(const char* name, Vec2 world) {
    return ObjectPoolManager::instance->GetPrefab(name, world).get<CollisionObject>();
  }
};

TEST_F(Field, EveryDieHasAVisibleProjectile) {
  for (int kind = 1; kind < int(dicekind::max); ++kind) {
    const Node shot = missilemanager::instance->GetMissilePrefab(kind, 1);
    showEmblem(shot, kind);
    for (const auto& sprite : shot.all<Sprite>(true)) EXPECT_TRUE(sprite->picture()) << "kind " << kind;
  }
}

TEST_F(Field, AChainHitsAMonsterOncePerTurn) {
  const auto monster = send(1);
  const auto chain = lay("Chain_lv01", monster->node().world() - Vec2{132, 0} / unitsPerWorld);
  chain->init({.diceID = int(dicekind::chain_sicker), .RateDamage = 1000});
  run(3);
  EXPECT_EQ(monster->hp, 900);
  run(3);
  EXPECT_EQ(monster->hp, 810);
}

TEST_F(Field, ThornsHitAtIntervals) {
  const auto monster = send(1);
  const Hit hit{.diceID = int(dicekind::thorn_fairy), .damage = 100};
  CollisionObject::lay(GameDataManager::cell(GameDataManager::diceTemplate_::action_fx, hit.diceID),
                       {.hit = hit, .to = monster->node().position(), .duration = 60, .tick = 1000});
  run(2.5f);
  EXPECT_EQ(monster->hp, 800);
}

TEST_F(Field, AMonsterThatGotThroughIsReused) {
  const auto monster = send(1);
  monster->OnEndPoint();
  monster->Damaged({.diceID = 1, .damage = 5000});  // pays nothing: the monster is already gone
  EXPECT_EQ(monstergenerate::instance->iSpawnStackCount_you, 1);
  EXPECT_EQ(send(1), monster);
}

TEST_F(Field, ASwordOfLightOnlyHitsItsTarget) {
  const auto first = send(1);
  missilemanager::instance->start(SpawnLightSword(first, {.RateDamage = 5000}));
  first->Damaged({.damage = 1000});
  const auto next = send(1);
  EXPECT_EQ(next, first) << "the pool must reuse the same object";
  run(1);
  EXPECT_EQ(next->hp, 1000);
}

TEST_F(Field, LightningJumpsToOtherMonsters) {
  const std::array monsters{send(1), send(1), send(1)};
  monsters[0]->totalwork = 100;  // ahead of the shot's target
  run(0.1f);
  const auto shot = missilemanager::instance->GetMissilePrefab(int(dicekind::electric_eel), 1).get<Missile>();
  shot->hit = {.diceID = int(dicekind::electric_eel)};
  shot->skill1Value = 100;
  shot->missilespeed = 1000;
  shot->launch(monsters[1]->node().world(), monsters[1]->node());
  run(0.2f);
  EXPECT_EQ(monsters[1]->hp, 900);
  EXPECT_EQ(monsters[0]->hp, 930);
  EXPECT_EQ(monsters[2]->hp, 960);
}

// A shot explodes around its target, not around its own position, which can differ by a step between the two machines of a
// live battle.
TEST_F(Field, AShotExplodesAroundItsTarget) {
  const auto target = send(1), beside = send(1), further = send(1);
  beside->node().placeWorld(target->node().world() - Vec2{0.05f, 0});
  further->node().placeWorld(target->node().world() + Vec2{0.4f, 0});
  const auto shot = missilemanager::instance->GetMissilePrefab(int(dicekind::firelizard), 1).get<Missile>();
  shot->hit = {.diceID = int(dicekind::firelizard)};
  shot->skill1Value = 100;
  shot->skill2Value = 3;
  shot->missilespeed = 1000;
  shot->launch(target->node().world() - Vec2{0.3f, 0}, target->node());
  run(0.1f);
  EXPECT_EQ(target->hp, 900);
  EXPECT_EQ(beside->hp, 900);
  EXPECT_EQ(further->hp, 1000);
}

TEST_F(Field, EachKindOfHitHasItsEffect) {
  using enum dicekind;
  using bufftype = BattleManager::bufftype;
  const struct {
    dicekind kind;
    int skill;
    int64_t atOnce, later;  // life lost after a moment, and after two seconds
    bufftype buff{};
  } hits[] = {{falcon, 50, 100, 100},
              {crazy_gunner, 50, 150, 150},
              {elf_archer, 50, 150, 150},
              {narserd, 50, 150, 150},
              {reaper, 10'000, 1000, 1000},
              {witch_toad, 50, 100, 300, bufftype::poison},
              {bloody, 50, 100, 100, bufftype::Vamp},
              {Ku_Hulin, 50, 100, 100, bufftype::Weaken},
              {skunky, 10'000, 100, 100, bufftype::Lock},
              {ice_troll, 50, 100, 100, bufftype::ice}};
  for (const auto& [kind, skill, atOnce, later, buff] : hits) {
    const auto monster = send(1);
    const auto shot = missilemanager::instance->GetMissilePrefab(int(kind), 1).get<Missile>();
    shot->hit = {.diceID = int(kind), .damage = 100};
    shot->skill1Value = skill;
    shot->skill2Value = 500;
    shot->skill3Value = 1200;
    shot->shootCount = 3;
    shot->missilespeed = 1000;
    shot->launch(monster->node().world(), monster->node());
    run(0.1f);
    EXPECT_EQ(1000 - monster->hp, atOnce) << int(kind);
    EXPECT_EQ(monster->buff_list.empty() ? bufftype() : monster->buff_list[0].id, buff) << int(kind);
    run(2);
    EXPECT_EQ(1000 - monster->hp, later) << int(kind);
    monstergenerate::remove(*monster);
  }
}

TEST_F(Field, TheGasEffectShowsAgainOnAReusedMonster) {
  for (const bool isReused : {false, true}) {
    const auto monster = send(1);
    monster->addbuff_betterValue(
        {.id = BattleManager::bufftype::gasmaker, .value1 = 10, .tick = 500, .duration = 2000, .isme = true});
    const auto signs = monster->node().find("FxGrid").children();
    ASSERT_EQ(signs.size(), 1u);
    EXPECT_TRUE(signs[0].visible() && std::ranges::all_of(signs[0].children(), [](Node part) { return part.shown(); }))
        << (isReused ? "on the reused monster" : "on the first monster");
    monstergenerate::remove(*monster);
    EXPECT_FALSE(signs[0].shown());
  }
}

TEST_F(Field, ATeleportedMonsterIsVisibleAgain) {
  const auto monster = send(1);
  monster->movetype = 3;
  monster->node().place(side(true).loadpoint[3] + Vec2{0, 40});
  run(1);
  EXPECT_EQ(monster->node().alpha(), 0);
  monster->Teleport();
  run(1);
  EXPECT_EQ(monster->node().alpha(), 1);
}

TEST_F(Field, LaserWarningsEndWithTheCast) {
  const auto warnings = [] {
    return std::ranges::count_if(ObjectPoolManager::instance->PoolObject.children(),
                                 [](Node object) { return object.name().starts_with("indicater_a01"); });
  };
  for (const bool isme : {true, false}) {
    const auto boss = send(int(Monster::boss_kind::beholder) + 3, isme);
    boss->SkillCount = 1;  // selects the laser
  }
  run(1);
  EXPECT_EQ(warnings(), 2);
  run(4);
  EXPECT_EQ(warnings(), 0);
}

TEST_F(Field, AMagicianClearsOnlyItsOwnPath) {
  const auto install = [&](bool isme) {
    const Hit hit{.isme = isme, .diceID = int(dicekind::stunky), .damage = 100};
    return CollisionObject::lay("Mine_lv01", {.hit = hit, .to = {200, 200}, .duration = 60});
  };
  const auto here = install(true), there = install(false);
  run(0.5f);
  const auto boss = send(int(Monster::boss_kind::magician) + 3);
  boss->SkillCount = 2;
  run(4);
  EXPECT_FALSE(here->isLife);
  EXPECT_TRUE(there->isLife);
}

}  // namespace
