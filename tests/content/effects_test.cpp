// Effects end within three seconds, except for those in the list below. The object pool takes an effect back once nothing in
// it moves.
#include "battle/base/object_pool.h"
#include "battle/weapons/collision_object.h"
#include "engine/particles.h"
#include "engine/tween.h"
#include "tests/game_test.h"

namespace {

// Effects that last until code ends them: beams, icons and projectiles don't move by themselves, the others move forever.
const std::string permanentEffects =
    ", Archon_Super_lv01, AwakeFX, Balrog_Super_lv01, BannedFX, Boss_eyelazer_exp_a01, Boss_eyelazer_lv01, "
    "Boss_Knight_dash_lv01, BossTrail_a01, Chain_lv01, Chain_lv01_blue, Chain_lv01_magen, "
    "Chainhigher_lv01, ChainLightning_lv01, ChainLightning_lv02, ClassFX, Cri_buff_lv01, Cri_trail_a01, Cri_Up_lv01, "
    "Directkill_buff_lv01, Directkill_Higherbuff_lv01, Directkill_HigherUp_lv01, Directkill_Up_lv01, "
    "Faint_a01, Golem_Link_lv01, Green_Speed_Up_lv01, Greenpotion_buff_lv01, HighChain_Loopfx_lv01, "
    "Icon_Lock_lv01, Icon_Narserd_lv01, Icon_Weaken_lv01, IdleRewardGain, indicater_a01, Lobby_snow_lv01, Lockfx, Killer "
    "Targeting_lv01, Lazer_a01, Lazer_Exp_Loop_lv01, Medusa_stone_lv01, Mine_lv01, Mine_lv02, "
    "Mob_EnergytoBoss_a01, MonsterDummy, Poison_gas_lv02, Poison_GasFloor_lv01, Projectile_Dragon_a01, "
    "Projectile_Dragonfloor_a01, Purple_Speed_Up_lv01, Purplepotion_buff_lv01, Rete_lv01, RewardGain, Rockon_a01, "
    "Rune_Energy_a01, SA_indicater_a01, SAblity_Energy_a01, SilenceFX, Siro_runebuffFx, SlowField_lv01, "
    "SpecialSkill_Count_lv01, Speed_Up_lv01, Stone_trail_a01, Speedup_buff_lv01, State_Ice_a01, StopField_lv01, StunFX, "
    "Thorn_lv01, TutorialFinger, Warning, ";

bool isMoving(Node effect) {
  return std::ranges::any_of(effect.all<Particles>(), [](const auto& particles) { return particles->playing(); }) ||
         std::ranges::any_of(effect.all<Tween>(), [](const auto& tween) { return tween->playing(); });
}

TEST(Effects, EndUnlessPermanent) {
  PlainContent::open();
  for (const std::string& path : templateNamesIn("content")) {
    if (!path.starts_with("effect/")) continue;
    const std::string name = path.substr(7);
    const Node effect = instantiate(path);
    Loop::tick();
    const bool moved = isMoving(effect);
    for (int tick = 0; tick < 180; ++tick) Loop::tick();
    if (permanentEffects.find(", " + name + ",") != std::string::npos || name.starts_with("Projectile_"))
      EXPECT_TRUE(!moved || isMoving(effect)) << name << " ends too early";
    else EXPECT_TRUE(moved && !isMoving(effect)) << name << (moved ? " doesn't end" : " doesn't move, so it never ends");
    destroy(effect);
  }
  setTemplateSource({});
  Loop::reset();
}

struct PooledEffects : GameTest {
  void SetUp() override {
    GameTest::SetUp();
    create("pool").add<ObjectPoolManager>();
    run(0.1f);
  }
  static Node take(std::string_view name) { return ObjectPoolManager::instance->GetPrefab(name, Vec2()); }
};

TEST_F(PooledEffects, AreHiddenAndReused) {
  const Node hit = take("Fire_Exp_lv01");
  run(0.2f);
  EXPECT_TRUE(hit.shown());
  run(0.8f);
  EXPECT_FALSE(hit.shown());
  EXPECT_EQ(take("Fire_Exp_lv01"), hit);
  EXPECT_TRUE(hit.shown());
}

TEST_F(PooledEffects, SwordsAttackAfterFalling) {
  const Node sword = take("LightSwordskill");
  for (int use = 0; use < 2; ++use) {
    EXPECT_FALSE(sword.shown("attack"));
    run(0.4f);
    EXPECT_TRUE(sword.shown("attack"));
    run(1);
    EXPECT_FALSE(sword.shown());
    take("LightSwordskill");
  }
}

TEST_F(PooledEffects, FireStaysUntilItExpires) {
  const Node fire = take("Projectile_Dragonfloor_a01");
  const auto ground = fire.get<CollisionObject>();
  ground->init({.diceID = 29, .damage = 10});
  run(1);
  EXPECT_TRUE(fire.shown());
  EXPECT_FLOAT_EQ(fire.scale().x, 1);
  ground->start(ground->Destroy_at_TweenAlpha());
  run(0.5f);
  EXPECT_FALSE(fire.shown());
}

}  // namespace
