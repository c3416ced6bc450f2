// The dice page, controlled by taps, with a real local server.
#include "dice_page_player.h"
#include "engine/date.h"
#include "lobby/collection/awakening.h"
#include "lobby/collection/dice_details.h"
#include "lobby/collection/dice_upgrade.h"
#include "lobby/collection/mastery.h"
#include "lobby/collection/skins.h"
#include "lobby/progression/castle_popup.h"
#include "lobby/shell/lobby.h"
#include "ui/message_box.h"

namespace {

using namespace ProcessButton;
using playerinfo::ST_characterdata_int;
using playerinfo::ST_Inventory_Dice;
using server::Number;

TEST_F(DicePagePlayer, UpgradeCostsGoldAndRaisesCriticalDamage) {
  open([](server::Account& account) {
    account[Number::money] = 30;  // enough for the first level, but not for the second
    account.dice.rows[0][3] = "7";
  });
  const Node badge = lobbyMenu().find("BtnDice/NweNotice");
  EXPECT_TRUE(badge.shown() && page().shown("DiceInfomation/TapGrid/AllTap/Notice") && cardOf("Cinder").shown("ArrowUp"));
  const int critical = playerinfo::GetTotalCriticalDamage();
  const auto shown = [](int total) { return page().textOf("Buff/Label") == "Cri : " + std::to_string(total) + "%"; };
  EXPECT_TRUE(shown(critical));

  tap(cardOf("Cinder"));
  EXPECT_EQ(diceMonsterInfo.textOf("BtnUgrade/Price"), "20");
  tap(diceMonsterInfo.find("BtnUgrade"));
  EXPECT_EQ(gold(), 10);
  EXPECT_EQ(field(1, ST_Inventory_Dice::diceClass), "2");
  EXPECT_EQ(diceMonsterInfo.textOf("DiceNumb"), "Lv 2 · 5/4");
  EXPECT_EQ(cardOf("Cinder").textOf("Label"), "Lv 2");
  tap(DiceUpgradePopup.find("button"));

  tap(diceMonsterInfo.find("BtnUgrade"));
  ASSERT_TRUE(messageBoxpopup) << "must say that there isn't enough gold";
  EXPECT_EQ(field(1, ST_Inventory_Dice::diceClass), "2");
  tap(messageBoxpopup.find("BtnNo1"));

  EXPECT_TRUE(shown(critical)) << "must count up only after the card is closed";
  tap(diceMonsterInfo.find("BtnClose"));
  EXPECT_TRUE(runUntil([&] { return shown(critical + 3); }));
}

TEST_F(DicePagePlayer, CriticalDamageIsCorrectAfterLeavingThePage) {
  open([](server::Account& account) {
    account[Number::money] = 30;
    account.dice.rows[0][3] = "7";
  });
  tap(cardOf("Cinder"));
  tap(diceMonsterInfo.find("BtnUgrade"));
  tap(DiceUpgradePopup.find("button"));
  tap(diceMonsterInfo.find("BtnUse"));
  for (const auto screen : {UI_STATE::lobby, UI_STATE::dicesetting}) {
    ChangeUI(screen);
    run(1);
  }
  EXPECT_EQ(page().textOf("Buff/Label"), "Cri : " + std::to_string(playerinfo::GetTotalCriticalDamage()) + "%");
}

TEST_F(DicePagePlayer, DieCanBePutIntoDeck) {
  open([](server::Account& account) { account.dice.add({"8", "6", "3"}); });
  const std::string name = cards().child(0).textOf("Label (1)");  // the rarest die comes first
  const auto place = [](int i) { return page().find("CurrentDice").child(i); };
  tap(cardOf(name));
  tap(diceMonsterInfo.find("BtnUse"));
  EXPECT_TRUE(page().shown("SelectDice") && cardOf(name).shown("IfSelected"));
  place(3).get<TouchArea>()->click();
  tap(place(2));
  EXPECT_FALSE(page().shown("SelectDice"));
  EXPECT_EQ(playerinfo::Data_int[ST_characterdata_int::deck1_4], 6);
  EXPECT_EQ(playerinfo::Data_int[ST_characterdata_int::deck1_3], 3)
      << "a second tap before the answer must not move another die";
  EXPECT_EQ(place(3).textOf("Label"), name);
  EXPECT_EQ(place(3).textOf("level"), "Lv 3");
  tap(place(3));
  EXPECT_EQ(diceMonsterInfo.textOf("Name"), name) << "a tap on a die in the deck must show its card";
  tap(diceMonsterInfo.find("BtnClose"));

  tap(page().find("DeckPage/2"));
  EXPECT_TRUE(page().shown("DeckPage/2/Down") && page().shown("DeckPage/1/Up"));
  EXPECT_NE(place(3).textOf("Label"), name);
}

TEST_F(DicePagePlayer, ExpiredRentedDiceLeaveDeck) {
  open([](server::Account& account) {
    account.dice.add({"8", "6", "3", "0", "0", "0", "0", "0", "0", "0", formatDate(Clock::realDate() - secondMs)});
    account[Number::deck1_1] = 6;
  });
  ASSERT_TRUE(runUntil([] { return !playerinfo::inventory_Dice.contains(6); }));
  run(0.1f);
  EXPECT_EQ(playerinfo::Data_int[ST_characterdata_int::deck1_1], 1);
  EXPECT_EQ(cards().childCount(), 5);
}

TEST_F(DicePagePlayer, SkinsAreEquippedAndUpgraded) {
  open([](server::Account& account) {
    account[Number::money] = 500;
    account.skins.add({"1", "0", "1", "2", "0", "1"});
  });
  tap(page().find("DiceInfomation/TapGrid/SkinTap"));
  tap(cards().child(0));
  EXPECT_TRUE(SkinDiceObj.find("SkinScrollView/Grid").child(1).shown("RedDot"))
      << "a skin that can be upgraded must have a red dot";
  EXPECT_EQ(SkinDiceObj.find("BgDiceName/Buff/BuffGrid").child(0).textOf("TypeText"), "2[00FF00](+0.2)[-]%");
  tap(SkinDiceObj.find("BtnUse"));
  EXPECT_EQ(field(1, ST_Inventory_Dice::equipSkinId), "1");
  EXPECT_TRUE(cards().child(0).shown("SkinBorder"));
  tap(SkinDiceObj.find("BtnUpgrade"));
  EXPECT_EQ(playerinfo::GetInventorySkin(1, playerinfo::ST_Inventory_SkinDice::SKIN_LEVEL), "2");
  EXPECT_EQ(playerinfo::GetInventorySkin(1, playerinfo::ST_Inventory_SkinDice::EXP), "0")
      << "the upgrade must use up the pieces";
  EXPECT_EQ(gold(), 0);
  EXPECT_EQ(DiceUpgradePopup.textOf("Class"), "Lv 2");
}

TEST_F(DicePagePlayer, HighLevelDiceCanAwaken) {
  open([](server::Account& account) {
    account[Number::awakenMeterial] = 40;
    account[Number::money] = 10'000;
    account.dice.add({"29", "6", "8", "900"});
    account.dice.add({"30", "7", "1"});
  });
  tap(cardOf("Skyrocket"));
  tap(diceMonsterInfo.find("BtnUgrade"));
  tap(DiceUpgradePopup.find("button"));
  EXPECT_TRUE(page().shown("DiceInfomation/TapGrid/AwakeTap/Notice"));
  tap(diceMonsterInfo.find("BtnAwake"));
  tap(diceHeroAwake.find("BtnArousal"));
  EXPECT_EQ(field(6, ST_Inventory_Dice::id), "51");
  const std::string total = "Cri : " + std::to_string(playerinfo::GetTotalCriticalDamage()) + "%";
  EXPECT_TRUE(runUntil([&] { return page().textOf("Buff/Label") == total; })) << "the upgrade must count";

  ClickDice_Awake(30, 7);
  tap(diceHeroAwake.find("BtnArousal"));
  EXPECT_EQ(field(7, ST_Inventory_Dice::id), "30") << "must not awaken, as its level is too low";
  EXPECT_EQ(playerinfo::Data_int[ST_characterdata_int::awakenMeterial], 10);
}

TEST_F(DicePagePlayer, SelectedCastleIsUpgraded) {
  open([](server::Account& account) { account.numbers[67] = 30; });  // enough essence for one level of the great hall
  const Node hall = page().find("GreatHall"), castle = page().find("GrandCastle");
  EXPECT_TRUE(castle.shown("Select") && hall.shown("NonSelect") && hall.shown("RedDot") && !castle.shown("RedDot"));
  tap(hall.find("NonSelect"));
  EXPECT_EQ(playerinfo::Data_int[ST_characterdata_int::selectedCastleType], 1);
  EXPECT_TRUE(page().find("CurrentDice").child(0).shown("TribeArrow"));  // Cinder belongs to this castle
  tap(hall.find("Select/Hall"));
  tap(CastleHallPopUpObj.find("Enhance/BtnEnhance"));
  EXPECT_TRUE(runUntil([] { return CastleHallPopUpObj.textOf("AtrackTxt") == "Nature hall Lv 2"; }));
  EXPECT_EQ(hall.textOf("Select/CastleInfo/CastleName"), "Nature hall Lv 2");
  EXPECT_FALSE(hall.shown("RedDot"));
  tap(CastleHallPopUpObj.find("Enhance/BtnEnhance"));  // there is no essence left
  EXPECT_EQ(playerinfo::Data_int[ST_characterdata_int::greatHallLv], 2);
}

TEST_F(DicePagePlayer, MasteryPointsBuyBonuses) {
  open([](server::Account& account) { account[Number::highCombatPower] = 300; });
  const int points = masteryPointsLeft();
  ASSERT_GT(points, 0);
  tap(page().find("BtnMastery/Btn"));
  const auto bonus = [](int group) { return masteryPopup.find("Bottom/Scroll/Grid").child(group).find("Grid3").child(1); };
  tap(bonus(0).find("Cover"));
  EXPECT_EQ(bonus(0).textOf("Label"), "1/3");
  EXPECT_EQ(masteryPointsLeft(), points - 1) << "must use exactly one point";
  tap(bonus(1).find("Cover"));  // needs more critical damage
  EXPECT_EQ(masteryPointsLeft(), points - 1);
}

}  // namespace
