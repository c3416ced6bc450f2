#include "battle/base/object_pool.h"
#include "battle/modes_local/battle_single.h"
#include "local_battle_test.h"

namespace {

std::string bossEffects(Node node) {  // returns the names of all visible boss effects
  if (!node.shown()) return "";
  const std::string name(node.name());
  std::string found =
      (name.starts_with("Boss_") || name.starts_with("indicater")) && name.ends_with("(Clone)") ? name + " " : "";
  for (const Node child : node.children()) found += bossEffects(child);
  return found;
}

// A boss may die at any moment: its effects must end, dice must be movable again, and the field must be back in its place.
TEST_F(LocalBattleTest, BossesKilledDuringTheirSkillLeaveNoEffects) {
  GameManager::bUserAIMode = false;
  begin(BattleManager::battletype::single, 3);
  const auto battle = BattleManager::instance;
  ASSERT_TRUE(runUntil([&] { return battle->isRuneSpawnComplete; }, 20));
  player& me = *Battle_single::instance->my_player_me;
  battle->isFirstBoss = false;
  const Vec2 field = me.node().position();
  Random moments(4);
  for (int i = 0; i < 20; ++i) {
    const int kind = i % 5 + 1;
    for (int tile = 0; tile < 6; ++tile)
      if (!me.tile_character[size_t(tile)]) me.place(tile, {10}, true);  // a kind that hardly shoots
    me.hp = Battle_single::instance->my_player_you->hp = 4;
    monstergenerate::instance->SpawnBossForce(kind, 0, 0);
    const auto bosses = [&](auto act) {
      for (const bool side : {true, false})
        for (const auto& monster : std::vector(monstergenerate::instance->monsterPool(side)))
          if (monster && monster->isBoss() && monster->isfield) act(side, *monster);
    };
    runUntil([] { return false; }, 3);
    bosses([](bool, Monster& boss) { boss.kind.skill.startDelay = 0; });
    const int ticks = moments.range(30, 900);
    for (int t = 0; t < ticks; ++t) Loop::tick();
    for (int t = 0; t < 360; ++t) {  // kills bosses of the next wave as well
      bosses([&](bool side, Monster& boss) { boss.Damaged({.isme = side, .diceID = 1, .damage = boss.hp_max}); });
      Loop::tick();
    }
    EXPECT_EQ(bossEffects(root()), "") << "boss " << kind << " after " << ticks << " ticks";
    EXPECT_LT(distance(me.node().position(), field), 0.01f);
    for (const auto& die : me.dice()) EXPECT_TRUE(die->CCState.isControl) << "boss " << kind << ", tile " << die->tileindex;
  }
}

}  // namespace
