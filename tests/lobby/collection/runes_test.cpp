// Equipping, fusing and enhancing runes.
#include "lobby/runes/runes.h"
#include "dice_page_player.h"
#include "lobby/chests/opening_summary.h"
#include "lobby/runes/rune_fusion.h"
#include "lobby/runes/rune_screen.h"
#include "lobby/tutorial/talk_box.h"

using namespace ProcessButton;
using server::Number;

TEST_F(DicePagePlayer, RunesNeedAMatchingSlotAndAFreeCopy) {
  open([](server::Account& account) {
    account.runes.add({"1", "2", "0"});   // red, two copies
    account.runes.add({"34", "9", "0"});  // yellow
    account.bigRunes.add({"1", "5", "0"});
  });
  tap(page().find("RuneSelect/runeselect"));
  const auto list = [] { return diceRune.find("Bottom/RuneTypeContent/ScrollView/Grid"); };
  const auto red = [](int place) { return diceRune.find("AllRune/Red").child(place); };
  ASSERT_EQ(list().childCount(), 2) << "must list the big red rune and the small one";
  for (int place : {0, 1}) {
    tap(list().child(1));
    EXPECT_TRUE(red(place).shown("SetEquip") && diceRune.shown("AllRune/BigRune/RedBigRune/Cover"));
    tap(red(place));
    EXPECT_EQ(runesOn(1, 0)[size_t(place + 1)], Rune{1});
    if (place == 0) tap(list().child(1));  // deselects the rune, which is still selected
  }
  EXPECT_EQ(list().childCount(), 1) << "must no longer list the small rune, as both copies are equipped";
  EXPECT_EQ(diceRune.textOf("result/Red"), "Attack +2%");
  tap(red(0));  // removes the rune
  EXPECT_FALSE(runesOn(1, 0)[1]);
  tap(diceRune.find("Bottom/YellowRune"));
  EXPECT_EQ(list().childCount(), 1) << "must list the yellow rune";

  tap(diceRune.find("AutoMatch"));
  EXPECT_EQ(runesOn(1, 0), (RuneGroup{Rune{5, true}, Rune{1}, Rune{1}}));
  EXPECT_EQ(runesOn(1, 1)[5], Rune{34});
  tap(diceRune.find("DeckPage/2"));
  EXPECT_EQ(runesOn(currentRunePage(), 0), (RuneGroup{Rune{0, true}}));
  EXPECT_EQ(page().textOf("RuneSelect/runeselect/Label (1)"), "II");
}

TEST_F(DicePagePlayer, FusionKeepsEquippedRunes) {
  open([](server::Account& account) {
    account[Number::money] = 5000;
    account[Number::composeStone] = 10;
    account.runes.add({"1", "9", "0"});
    account[server::Text::runePlaneData] = "0#1#0#0#0#0*0#0#0#0#0#0*0#0#0#0#0#0&0*0*0&0*0*0";
  });
  const auto copies = [] { return ownedCopies(Rune{1}); };
  OpenRuneInventory();
  tap(diceRune.find("BtnGoFusion"));
  const Node fusion = diceRune.find("RuneFusion");
  tap(fusion.find("NormalRuneFusion/BtnAutoSetting"));
  EXPECT_EQ(fusion.textOf("NormalRuneFusion/Percent/PercentText"), "100%");
  tap(fusion.find("NormalRuneFusion/BtnUpgrade"));
  EXPECT_EQ(copies(), 1) << "the equipped rune must stay";
  EXPECT_EQ(ownedCopies(Rune{4}) + ownedCopies(Rune{5}) + ownedCopies(Rune{6}), 1)
      << "the fusion must produce a rune of the next grade";
  EXPECT_EQ(gold(), 5000 - 200 - 5 * 50);
}

TEST_F(DicePagePlayer, BreakingRunesDownStartsTheCastleLesson) {
  open([](server::Account& account) {
    account[Number::money] = 90;
    account[Number::tutorialindex] = 20;
    account.runes.add({"1", "9", "0"});
    account[server::Text::TutorialProcessData] = "1#1#1#1#1#1#1#1#1#1#1#1#1#0";
  });
  OpenRuneInventory();
  sendRuneAct(RuneAct::breakDownMany, {"0#", 0, true, -1});
  ASSERT_TRUE(runUntil([] { return bool(DiceAllOpenObj); }));
  destroy(DiceAllOpenObj);
  run(1);
  EXPECT_FALSE(TutorialTalkObject) << "the lesson must wait until the runes are closed";
  destroy(diceRune);
  EXPECT_TRUE(runUntil([] { return bool(TutorialTalkObject); }));
}

TEST_F(DicePagePlayer, BigRunesCanBeRankedUpAndEnhanced) {
  open([](server::Account& account) {
    account[Number::money] = 50'000;
    account[Number::composeStone] = 20;
    for (const char* key : {"1", "2", "3", "4", "5"}) account.bigRunes.add({"1", key, "0"});
    account.bigRunes.add({"1", "6", "1"});
    account.bigRunes.add({"2", "7", "0"});
  });
  OpenRuneInventory();
  tap(diceRune.find("BtnGoFusion"));
  const Node bench = diceRune.find("RuneFusion"), rankUp = bench.find("BossRune/BossGradeUp");
  tap(bench.find("TabRankUp"));
  SelectedRune({1, true});
  // After each tap, the next equal rune is selected.
  for (int place = 0; place < 5; ++place) tap(rankUp.find("Places").child(place));
  EXPECT_EQ(rankUp.textOf("Percent/PercentText"), "[7FDB3C]5[-] / 5");
  EXPECT_FALSE(selectedRune()) << "all five places are full, so no rune may be selected";
  tap(bench.find("TabRankUp"));
  tap(rankUp.find("BtnAutoSetting"));
  EXPECT_EQ(fusibleCopies({6, true}), 1) << "runes that aren't enhanced must be used first";
  tap(rankUp.find("BtnUpgrade"));
  EXPECT_TRUE(rankUp.shown("BtnBack/RedDot")) << "a new rune must set a red dot";
  EXPECT_EQ(playerinfo::inventory_BigRune.size(), 3u);
  EXPECT_EQ(gold(), 48'000);

  const Node enhance = bench.find("BossRune/BossRuneFusion");
  tap(bench.find("TabUpgrade"));
  SelectedRune({7, true});
  tap(enhance.find("Places/RuneMain"));
  EXPECT_EQ(enhance.textOf("RuneAttackAbility/PowerAfter"), "Red attack runes +8.8%")
      << "must show the same value as in battles";
  tap(diceRune.find("Bottom/BlueRune"));  // opens another list, which must not matter
  tap(enhance.find("BtnAutoSetting"));
  tap(enhance.find("BtnUpgrade"));
  EXPECT_EQ(playerinfo::inventory_BigRune.size(), 2u);
  EXPECT_TRUE(enhance.find("Places/RuneMain/Grid").childCount()) << "the rune must stay for the next enhancement";
}

TEST_F(DicePagePlayer, BigRuneOfTheHighestLevelHasNoPrice) {
  open([](server::Account& account) { account.bigRunes.add({"1", "1", "8"}); });
  OpenRuneInventory();
  tap(diceRune.find("BtnGoFusion"));
  tap(diceRune.find("RuneFusion/TabUpgrade"));
  const Node enhance = diceRune.find("RuneFusion/BossRune/BossRuneFusion");
  SelectedRune({1, true});
  tap(enhance.find("Places/RuneMain"));
  EXPECT_EQ(enhance.textOf("BtnUpgrade/NeedGoldCount"), "0");
  EXPECT_FALSE(enhance.shown("RuneAttackAbility/PowerAfter"));
}
