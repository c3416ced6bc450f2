// Effects of dice on their neighbours and on other dice of their kind.
#include "battle/board/special_skill.h"
#include "engine/sprite_animation.h"
#include "tests/modes_local/field_test.h"

namespace {

using enum dicekind;
using Type = Character::DiceValueType;

struct Abilities : FieldTest {};

TEST_F(Abilities, AurasReachTheFourNeighboursThatCanAttack) {
  const auto giver = put(4, elf_commander);
  for (const int tile : {0, 1, 3, 5, 7}) put(tile, firelizard);
  const auto silent = put(8, sp_supply);
  giver->RefreshPowerUpLevel(2);
  const int given = giver->GetValue(Type::skill1);
  EXPECT_GT(given, 0);
  const std::map<int, int> expected{{0, 0}, {1, given}, {3, given}, {5, given}, {7, given}, {8, 0}};
  for (const auto& [tile, speed] : expected)
    EXPECT_EQ(side().tile_character[size_t(tile)]->buff_attackspeed, speed) << "tile " << tile;
  giver->Stun(1000);
  EXPECT_EQ(side().tile_character[1]->buff_attackspeed, 0);
  run(1.1f);
  EXPECT_EQ(side().tile_character[1]->buff_attackspeed, given);
  giver->DieCharacter(false);
  EXPECT_EQ(side().tile_character[1]->buff_attackspeed, 0);
  EXPECT_EQ(silent->getattackspeed(), 0);
}

TEST_F(Abilities, AdjacentGolemsFormOneGroup) {
  std::vector<Ref<Character>> golems;
  for (const int tile : {0, 1, 3, 4, 8}) golems.push_back(put(tile, tungguri));
  for (size_t i = 0; i < 4; ++i) EXPECT_EQ(golems[i]->tunguriLinklist.size(), 4u);
  EXPECT_EQ(golems[4]->tunguriLinklist.size(), 1u);
  EXPECT_TRUE(golems[0]->TungguriFx.shown());
  EXPECT_FALSE(golems[4]->TungguriFx.shown());
  golems[1]->DieCharacter(false);
  golems[2]->DieCharacter(false);
  EXPECT_EQ(golems[0]->tunguriLinklist.size(), 1u);
  EXPECT_FALSE(golems[0]->TungguriFx.shown());
}

TEST_F(Abilities, SomeKindsTransformAtCertainCounts) {
  struct Case {
    dicekind kind;
    std::set<int> special;
    bool (*isSpecial)(const Character&);
  };
  const Case cases[] = {{archon, {1, 4, 9}, [](const Character& die) { return die.isSuper(); }},
                        {balrog, {1, 4, 7}, [](const Character& die) { return die.isSuper(); }},
                        {gods_tears, {3, 5, 7}, [](const Character& die) { return die.transformState == 2; }}};
  for (const auto& [kind, special, isSpecial] : cases) {
    side().resetTileCharacter();
    for (int count = 1; count <= 9; ++count) {
      put(count - 1, kind);
      for (const auto& die : side().dice())
        EXPECT_EQ(isSpecial(*die), special.contains(count)) << count << " of " << int(kind);
    }
  }
}

TEST_F(Abilities, CatsShareRuneBonuses) {
  const auto first = put(0, siro), second = put(14, siro);
  first->rune_SpriteName = redRune;
  second->rune_SpriteName = blueRune;
  first->siroBuffCheck();
  for (const auto& cat : {first, second}) {
    EXPECT_EQ(cat->buff_siroAtk, first->GetValue(Type::skill2));
    EXPECT_EQ(cat->buff_siroAtkSpd, first->GetValue(Type::skill3));
    EXPECT_EQ(cat->buff_siroCriRate, 0);
  }
}

TEST_F(Abilities, TheComputerKeepsPlayingWhenASkillHasNoTarget) {
  player& me = side();
  me.setDeck(0, int(awake_gods_tears), 1, {});
  me.isSpecialSkill_FireReady[0] = true;
  const auto monster = send(1, 1'000'000);
  monster->kind.speed = 0;
  monster->continueFrom(3, me.loadpoint[2], 0);  // near the end of its path
  for (int i = 0; i < 300; ++i) {
    me.UserAIProcess();
    Loop::tick();
  }
  EXPECT_GT(me.spawnCount, 0);
  EXPECT_FALSE(me.isSpecialSkill_FireReady[0]) << "must fire the skill, as a monster is near the end of its path";
}

TEST_F(Abilities, OnlyFirstSummonGetsBonusStars) {
  side().MasteryData_Special[size_t(GameDataManager::MasterySpecialType_::FirstSummonThreeStar)] = {3, 10000};
  EXPECT_EQ(side().summonOnto(0, 0)->stargrade, 3);
  EXPECT_EQ(side().summonOnto(1, 0)->stargrade, 1);
}

TEST_F(Abilities, ATimedSkillFlashesOnItsDiceWhenItStartsAndEnds) {
  side().setDeck(0, int(awake_gods_tears), 1, {});
  const std::array dice{put(0, awake_gods_tears), put(8, firelizard)};
  const auto flashing = [&] {
    const auto flashes = [](const Ref<Character>& die) { return die->node().find("Pub_Transformer_lv01").child(0).shown(); };
    return std::pair(flashes(dice[0]), flashes(dice[1]));
  };
  SpecialSkillManager::instance->setTimedSkill(true, 0, 3);
  EXPECT_EQ(flashing(), std::pair(true, true));
  run(2.9f);
  EXPECT_EQ(flashing(), std::pair(false, false));
  run(0.2f);
  EXPECT_EQ(flashing(), std::pair(true, false));
}

TEST_F(Abilities, SecondStunDoesNotExtendFirst) {
  const auto die = put(0, firelizard);
  die->Stun(1000);
  run(0.5f);
  die->Stun(10000);
  EXPECT_FALSE(die->CCState.isAttack);
  run(0.6f);
  EXPECT_TRUE(die->CCState.isAttack);
  EXPECT_FALSE(die->CCState.fxobj);
}

}  // namespace
