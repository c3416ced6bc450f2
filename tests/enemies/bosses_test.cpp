// A boss that dies during a skill leaves no effects behind.
#include "tests/modes_local/field_test.h"

namespace {

using Kind = Monster::boss_kind;

void collect(Node node, std::multiset<std::string>& names) {
  if (!node.visible()) return;
  if (node.name().ends_with("(Clone)")) names.insert(node.name());
  for (const Node child : node.children()) collect(child, names);
}

struct Bosses : FieldTest, testing::WithParamInterface<std::tuple<Kind, int>> {
  static std::multiset<std::string> visible() {
    std::multiset<std::string> names;
    collect(root(), names);
    return names;
  }
  Ref<Monster> sendBoss(Kind kind, int skill) const {
    const auto boss = send(int(kind) + 3, 1000000);
    boss->kind.skill.startDelay = 0;
    boss->SkillCount = skill;
    return boss;
  }
};

TEST_P(Bosses, LeaveNoEffectsWhenKilledDuringASkill) {
  const auto [kind, skill] = GetParam();
  BattleManager::instance->isFirstBoss = false;
  const Node field = BattleManager::instance->battleObj;
  const Vec2 place = field.position();
  const auto before = visible();
  for (const float seconds : {0.2f, 1.f, 1.7f, 2.4f, 3.1f, 4.f, 6.f}) {
    for (int tile = 0; tile < board::tiles; ++tile) put(tile, dicekind::sp_supply, 3);
    const auto boss = sendBoss(kind, skill);
    run(seconds);
    EXPECT_GT(boss->skillticktime, BattleManager::now() - 10000);
    boss->Damaged({.diceID = 1, .damage = std::numeric_limits<int64_t>::max()});
    ASSERT_FALSE(boss->isfield);
    for (const auto& monster : std::vector(monstergenerate::instance->playerMonsterList))
      monstergenerate::remove(*monster);  // summoned by the boss
    monstergenerate::instance->iSpawnStackCount_you = 0;
    run(8);
    EXPECT_EQ(field.position(), place);
    for (const auto& die : side().dice())
      EXPECT_TRUE(die->CCState.isAttack && die->CCState.isControl)
          << "must not stay frozen when the boss dies after " << seconds << " s";
    side().resetTileCharacter();
    run(1);
    std::vector<std::string> left;
    std::ranges::set_difference(visible(), before, std::back_inserter(left));
    for (const std::string& name : left) ADD_FAILURE() << name << " is left when the boss dies after " << seconds << " s";
    side().hp = 4;
  }
}

INSTANTIATE_TEST_SUITE_P(All, Bosses,
                         testing::Values(std::tuple(Kind::medusa, 0), std::tuple(Kind::knight, 0),
                                         std::tuple(Kind::knight, 1), std::tuple(Kind::beholder, 0),
                                         std::tuple(Kind::beholder, 1), std::tuple(Kind::magician, 0),
                                         std::tuple(Kind::magician, 1), std::tuple(Kind::magician, 2),
                                         std::tuple(Kind::minotaur, 0), std::tuple(Kind::minotaur, 1)));

}  // namespace
