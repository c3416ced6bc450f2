// What happens when a die is dropped onto another one.
#include "tests/modes_local/field_test.h"

namespace {

using enum dicekind;

struct Merge : FieldTest {
  // "1*2" is a die of kind 1 with two stars, "?*2" one of any kind in the deck, "-" an empty tile.
  std::string describe(int tile, bool anyKind = false) const {
    const auto die = side().tile_character[size_t(tile)];
    if (!die || !die->isfield) return "-";
    const bool ofDeck = anyKind && side().deckSlotOf(die->id) >= 0;
    return (ofDeck ? "?" : std::to_string(die->id)) + "*" + std::to_string(die->stargrade);
  }
};

TEST_F(Merge, ResultDependsOnBothKinds) {
  struct Case {
    dicekind dragged;
    int stars;
    dicekind target;
    int targetStars;
    const char *left, *onTarget;
  };
  const Case cases[] = {{firelizard, 1, firelizard, 1, "-", "?*2"},   {firelizard, 1, firelizard, 2, "1*1", "1*2"},
                        {firelizard, 1, falcon, 1, "1*1", "3*1"},     {firelizard, 7, firelizard, 7, "1*7", "1*7"},
                        {firelizard, 6, firelizard, 6, "-", "?*7"},   {yamamoto, 7, firelizard, 7, "1*7", "1*7"},
                        {yamamoto, 2, yamamoto, 2, "-", "?*3"},       {joker, 7, firelizard, 7, "1*7", "32*7"},
                        {joker, 2, awake_joker, 2, "-", "?*3"},       {chabaky, 2, chabaky, 2, "-", "45*3"},
                        {chabaky, 2, firelizard, 2, "-", "1*3"},      {firelizard, 2, doppelganger, 2, "-", "?*3"},
                        {doppelganger, 2, firelizard, 2, "-", "?*3"}, {summoner, 4, summoner, 4, "-", "?*5"}};
  for (const Case& c : cases) {
    side().resetTileCharacter();
    const auto dragged = put(4, c.dragged, c.stars), target = put(7, c.target, c.targetStars);
    target->OnDropbyPressUp(dragged->node());
    const bool merged = std::string_view(c.left) == "-";
    if (c.dragged != summoner) EXPECT_EQ(describe(4), c.left) << int(c.dragged) << " onto " << int(c.target);
    EXPECT_EQ(describe(7, merged && c.onTarget[0] == '?'), c.onTarget) << int(c.dragged) << " onto " << int(c.target);
    run(0.1f);
  }
}

TEST_F(Merge, SwappedDiceKeepTheirRandomStreams) {
  const auto first = put(2, joker), second = put(9, firelizard);
  first->SwitchCharacter(*second);
  EXPECT_EQ(side().tile_character[9], first);
  EXPECT_EQ(std::pair(first->tileindex, first->seedtileindex), std::pair(9, 2));
  EXPECT_EQ(first->node().parent(), BattleManager::instance->getcombattileobj(true, 9));
}

TEST_F(Merge, AMimicPaysWhenItsStarsChange) {
  const auto payFor = [&](int stars, int change) {
    const auto die = put(0, mimic, stars);
    const int before = side().sp_mysp;
    die->AddStargrade(change, -1);
    const int paid = side().sp_mysp - before;
    if (die) die->DieCharacter(false);
    Loop::tick();
    return paid;
  };
  const auto value = [&](int stars) {
    const auto die = put(0, mimic, stars);
    const int worth = die->GetValue(Character::DiceValueType::skill1);
    die->DieCharacter(false);
    Loop::tick();
    return worth;
  };
  EXPECT_EQ(payFor(1, -1), value(1));
  EXPECT_EQ(payFor(7, 1), value(6));
}

TEST_F(Merge, ADieReturnsToItsTileWhenItsTargetIsGone) {
  const auto first = put(0, firelizard), second = put(14, firelizard);
  first->CombineTargetDice = second->node();
  first->start(first->MoveToTargetCombine());
  run(0.1f);
  EXPECT_NE(first->node().position(), Vec2());
  second->DieCharacter(false);
  run(0.1f);
  EXPECT_EQ(describe(0), "1*1");
  EXPECT_EQ(first->node().position(), Vec2());
}

TEST_F(Merge, LeavingTheGameEndsADrag) {
  const auto first = put(0, firelizard), second = put(1, firelizard);
  first->OnPress(true);
  first->node().placeWorld(second->node().world());
  run(0.1f);
  EXPECT_TRUE(first->node().shown("ColBox"));
  first->onBackground(true);
  for (const auto& die : {first, second}) EXPECT_FALSE(die->node().shown("ColBox"));
}

}  // namespace
