// Dice on the board of a running battle, and synchronisation with the opponent's machine.
#include "battle/board/character.h"
#include "engine/format.h"
#include "local_battle_test.h"
#include "wire/battle_messages.h"

namespace {

struct Dice : LocalBattleTest {
  Ref<player> me;

  void SetUp() override {
    LocalBattleTest::SetUp();
    GameManager::bUserAIMode = false;
    begin(BattleManager::battletype::single, 1);
    ASSERT_TRUE(runUntil([] { return BattleManager::instance->isRuneSpawnComplete; }, 20));
    me = GetPlayerbyBattle(true);
  }
  Ref<Character> place(int tile, dicekind kind, int stars) {
    const auto die = me->place(tile, {int(kind), 1, 1, stars}, false);
    Loop::tick();
    return die;
  }
};

TEST_F(Dice, LoseOldEffectsWhenTheirKindChanges) {
  const int pause = place(14, dicekind::firelizard, 3)->getattackspeed();
  for (const auto kind :
       {dicekind::archon, dicekind::balrog, dicekind::photo_cannon, dicekind::siro, dicekind::liz, dicekind::rete}) {
    const auto die = place(0, kind, 2);
    die->rune_SpriteName = blueRune;
    die->siroBuffCheck();
    for (const Node effect : {die->LazerFx, die->SuperBalrogFx}) effect.show();
    die->CharacterChange(int(dicekind::firelizard), 3);
    EXPECT_EQ(die->getattackspeed(), pause) << int(kind);
    for (const Node effect : {die->LazerFx, die->SuperArchonFx, die->SuperBalrogFx, die->ReteFx, die->SiroRuneBuffFx})
      EXPECT_FALSE(effect.shown()) << int(kind);
    die->DieCharacter(false);
  }
}

TEST_F(Dice, CanMergeAfterAnInterruptedDrag) {
  const auto die = place(0, dicekind::firelizard, 1), target = place(1, dicekind::firelizard, 1);
  const auto dragOver = [&] {
    die->OnPress(true);
    die->CombineTargetDice = target->node();
  };
  const auto stun = [&] {
    die->Stun(100);
    EXPECT_FALSE(die->isOnDrag);
    EXPECT_TRUE(runUntil([&] { return die->CCState.isControl; }, 1));
  };
  dragOver();
  stun();
  stun();  // while it isn't being dragged
  EXPECT_EQ(target->stargrade, 1);
  dragOver();
  die->OnPress(false);
  runUntil([&] { return !die; }, 3);
  EXPECT_FALSE(die);
  EXPECT_EQ(target->stargrade, 2);
}

TEST_F(Dice, WithInvalidValuesAreRejected) {
  struct {
    int tile, kind, diceClass, stars;
  } const cases[] = {{15, 1, 1, 1}, {-1, 1, 1, 1}, {0, 0, 1, 1}, {0, 79, 1, 1}, {0, 1, 21, 1}, {0, 1, 1, 8}, {0, 1, 1, 0}};
  for (const auto& [tile, kind, diceClass, stars] : cases)
    EXPECT_THROW(me->place(tile, DieSpec(kind, diceClass, 1, stars), false), std::runtime_error)
        << tile << " " << kind << " " << stars;
  EXPECT_TRUE(me->dice().empty());
  const auto die = place(3, dicekind::falcon, 1);
  EXPECT_THROW(die->CharacterChange(500, 2), std::runtime_error);
  EXPECT_EQ(die->kind(), dicekind::falcon);
}

TEST_F(Dice, AndMonstersStayInSyncWithThePeer) {
  const auto battle = BattleManager::instance;
  const auto monsters = monstergenerate::instance;
  ASSERT_TRUE(runUntil([&] { return monsters->targets(true).size() >= 2; }, 60));
  const auto weak = monsters->targets(true)[0], dead = monsters->targets(true)[1];
  const auto hpEntry = [](const Monster& monster, int hp) {
    return std::to_string(monster.indexid) + "&False&" + std::to_string(hp);
  };
  const auto message = [](wire::BT_battle type, const std::string& data) {
    GameManager::ParsePacket("0*" + std::to_string(int(type)) + ",me," + data + "$");
  };
  message(wire::BT_battle::streamMonstersHPData, "1%1%1%" + hpEntry(*weak, 1) + "^" + hpEntry(*dead, 0) + "^999999&False&5");
  Loop::tick();
  EXPECT_EQ(weak->hp, 1);
  EXPECT_FALSE(dead->isfield);

  const auto clockAdvance = [&] {  // seconds by which the battle's clock advances in one second
    const float before = battle->TotalTime;
    for (int i = 0; i < 60; ++i) Loop::tick();
    return std::lround(battle->TotalTime - before);
  };
  message(wire::BT_battle::streamdataTotalTime, "1");
  EXPECT_EQ(clockAdvance(), 0);
  message(wire::BT_battle::streamdataTotalTime_Speed, "1");
  EXPECT_EQ(clockAdvance(), 2);
  EXPECT_EQ(clockAdvance(), 1);
}

}  // namespace
