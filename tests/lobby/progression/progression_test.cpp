// Guide quests, missions and milestones.
#include "engine/button.h"
#include "engine/date.h"
#include "engine/tree.h"
#include "lobby/progression/missions.h"
#include "lobby/progression/power_rewards.h"
#include "lobby/shell/lobby.h"
#include "lobby/shell/status_bar.h"
#include "net/answers.h"
#include "net/server_clock.h"
#include "tests/lobby/lobby_test.h"

using namespace ProcessButton;
using playerinfo::ST_characterdata_int;
using playerinfo::ST_characterdata_string;

namespace {

struct Progression : LobbyTest {
  static void enterLobby() {
    curUIState = UI_STATE::none;
    ChangeUI(UI_STATE::lobby);
    run(1);
  }
  static void click(Node button) {
    button.get<TouchArea>()->click();
    run(0.3f);
  }
  static bool isPointedAt(Node button) { return button.findOptional("TutorialFinger(Clone)").visible(); }
  static Node box() { return lobbyPage(UI_STATE::lobby).findOptional("LobbyMenu/DiceMissionBox(Clone)"); }
};

TEST_F(Progression, GuidePointsAtEachButtonOnThePath) {
  playerinfo::Data_int[ST_characterdata_int::curguidequestindex] = 9;  // upgrade the toy castle
  playerinfo::Data_int[ST_characterdata_int::selectedCastleType] = 1;  // but the other castle is selected
  enterLobby();
  ASSERT_TRUE(box()) << "must open by itself";
  EXPECT_EQ(box().textOf("Battle/TitleText"), "1,000") << "must show the reward";
  const Node dice = lobbyMenu().find("BtnDice"), castle = lobbyPage(UI_STATE::dicesetting).find("GrandCastle");
  EXPECT_TRUE(isPointedAt(dice));
  click(dice);
  EXPECT_FALSE(box());
  EXPECT_TRUE(isPointedAt(castle.find("NonSelect")));
  playerinfo::Data_int[ST_characterdata_int::selectedCastleType] = 0;
  castle.find("NonSelect").hide();
  castle.find("Select").show();
  run(0.3f);
  EXPECT_TRUE(isPointedAt(castle.find("Select/Castle")));
  click(castle.find("Select/Castle"));
  EXPECT_FALSE(isPointedAt(castle.find("Select/Castle")))
      << "the pointer must disappear once the player has found the castle";

  click(lobbyMenu().find("BtnBattleOff"));
  run(1);
  EXPECT_TRUE(box()) << "must open on each visit";
  playerinfo::Data_int[ST_characterdata_int::curguidequestvalue] = 100;
  GameManager::UpdateUserInfo();  // the server has counted the quest
  run(1);
  ASSERT_TRUE(box());
  EXPECT_TRUE(isPointedAt(box().find("Battle/BtnYes1")));
}

TEST_F(Progression, MissionListsOnlySuitableDice) {
  const std::string now = formatDate(GameManager::GetDatetimeNow());
  makeAccount({.classes = {2, 2, 2, 2, 2}});  // three dice of nature and two toys
  playerinfo::Data_int[ST_characterdata_int::MissionLevel] = 1;
  playerinfo::Data_string[ST_characterdata_string::DailyTribe] = "1*1#0*3";
  playerinfo::Data_string[ST_characterdata_string::Dispatching] = "3*0*0#0*0*0";
  playerinfo::Data_string[ST_characterdata_string::MissionTime] = now + "#" + now;
  playerinfo::Data_string[ST_characterdata_string::RemainDipatch] = "2*1";
  EXPECT_EQ(missionReddotCheck(), 2) << "must count the finished mission and the one that can start";

  ShowMissionBoardPopup(missions()[1]);  // needs a toy and a die of nature
  const Node dice = MissionBoardPopup.find("DiceScroll/Grid"), send = MissionBoardPopup.find("BtnSend/Sprite");
  ASSERT_EQ(dice.childCount(), 1) << "must list only one of the two toys, as the other is away";
  EXPECT_FALSE(send.get<Button>()->allowed());
  click(dice.child(0));
  EXPECT_EQ(dice.childCount(), 3) << "must list the three dice of nature";
  click(dice.child(0));
  EXPECT_TRUE(send.get<Button>()->allowed());
  tap(MissionBoardPopup, "BtnSend/Sprite");
  EXPECT_TRUE(wasSent("13:91,4*1*0,1,2*3"));
  GameManager::ReceiveDataHeader("13,True,91");
  EXPECT_FALSE(MissionBoardPopup);
}

TEST_F(Progression, MilestonesAreClaimedOnceReached) {
  playerinfo::Data_int[ST_characterdata_int::highCombatPower] = 210;
  playerinfo::Data_string[ST_characterdata_string::CombatPowerReward] = "0#0#0#0#0#0#0#0#0#0#0";
  enterLobby();
  OnClickCombatPowerReward();
  EXPECT_FALSE(box());
  const Node items = CombatPowerRewardPopup.find("Grid");
  ASSERT_EQ(items.childCount(), 3);
  sent.clear();
  tap(items.child(1), "BtnGet/BtnBg2");
  EXPECT_TRUE(newlySent().empty()) << "must not claim this reward, which needs 240";
  tap(items.child(0), "BtnGet/BtnBg");
  EXPECT_TRUE(wasSent("26:1,210"));
  playerinfo::Data_string[ST_characterdata_string::CombatPowerReward] = "0#1#1#1#0#0#0#0#0#0#0";
  GameManager::ReceiveDataHeader("26,True");
  for (int i = 0; i < 20 && items.childCount() == 3; ++i) run(0.1f);  // starts when no other window is open
  EXPECT_EQ(items.childCount(), 1) << "the next rewards must appear one by one";
  run(2);
  EXPECT_EQ(items.childCount(), 3);
}

}  // namespace
