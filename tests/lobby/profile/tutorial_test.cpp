// The tutorial in the lobby. Each step begins when the server reports that the previous one is done.
#include "lobby/chests/chest_opening.h"
#include "lobby/profile/nickname.h"
#include "lobby/progression/trophy_road.h"
#include "lobby/shell/lobby.h"
#include "lobby/tutorial/pointer.h"
#include "lobby/tutorial/talk_box.h"
#include "net/answers.h"
#include "tests/lobby/lobby_test.h"

using namespace ProcessButton;
using playerinfo::Data_int;
using playerinfo::Data_string;
using playerinfo::ST_characterdata_int;
using playerinfo::ST_characterdata_string;

namespace {

struct Tutorial : LobbyTest {
  void SetUp() override {
    LobbyTest::SetUp();
    curUIState = UI_STATE::none;
  }
  static void setLesson(int lesson) { Data_int[ST_characterdata_int::tutorialindex] = lesson; }
  static Node onPage(const char* path) { return lobbyPage(UI_STATE::lobby).find(path); }
  static void closeText() {  // reads the text and closes it
    run(1);
    ASSERT_TRUE(TutorialTalkObject);
    tap(TutorialTalkObject, "Back");
    run(0.2f);
  }
  static void tapPointer() {
    ASSERT_TRUE(DiceTutorialObj);
    tap(DiceTutorialObj, "BtnTutorialGet");
    run(0.5f);
  }
};

TEST_F(Tutorial, LeadsFromTheFirstBattleToTheNickname) {
  Data_string[ST_characterdata_string::trophyreward] = "0#1#0#0";
  Data_int[ST_characterdata_int::trophy] = Data_int[ST_characterdata_int::highTrophy] = 20;
  setLesson(2);
  ChangeUI(UI_STATE::lobby);
  run(2);
  EXPECT_FALSE(onPage("LobbyMenu/BtnPVE").shown());
  closeText();
  EXPECT_EQ(pointedAt(), onPage("LobbyMenu/TopButton/VipPass/IconVipPass"));
  tapPointer();
  ASSERT_TRUE(TrophyRewardList);
  EXPECT_EQ(pointedAt().name(), "JustReward");
  tapPointer();
  EXPECT_TRUE(wasSent("13:16,1,,"));

  setLesson(3);
  run(0.2f);
  EXPECT_EQ(pointedAt().name(), "BtnClose");
  tapPointer();
  closeText();
  EXPECT_EQ(pointedAt(), lobbyMenu().find("BtnDice"));
  tapPointer();
  EXPECT_EQ(curUIState, UI_STATE::dicesetting);
  EXPECT_FALSE(DiceTutorialObj);

  setLesson(4);
  run(0.2f);
  EXPECT_EQ(pointedAt(), lobbyMenu().find("BtnBattleOff"));
  tapPointer();
  EXPECT_EQ(curUIState, UI_STATE::lobby);
  closeText();
  ASSERT_TRUE(changenicknameobj);
  setLesson(5);
  GameManager::ReceiveDataHeader("6,True");
  run(0.2f);
  EXPECT_TRUE(onPage("LobbyMenu/TutorialButton").shown());
}

TEST_F(Tutorial, OpensCoopAndTheFirstBox) {
  setLesson(6);
  ChangeUI(UI_STATE::lobby);
  run(5);
  closeText();
  EXPECT_EQ(pointedAt(), onPage("LobbyMenu/BtnPVE"));

  EXPECT_TRUE(onPage("LobbyMenu/TopButton/grid").shown());

  setLesson(7);
  ChangeUI(UI_STATE::worldmap);
  ChangeUI(UI_STATE::lobby);
  closeText();
  sent.clear();
  tap(TutorialTalkObject, "Back");
  EXPECT_EQ(sent, std::vector<std::string>()) << "a tap that comes too early must not close the text";
  closeText();
  EXPECT_TRUE(wasSent("13:77,,,"));

  setLesson(8);
  run(0.2f);
  EXPECT_EQ(pointedAt(), onPage("LobbyMenu/TopButton/ChestBox/IconChestBox"));
  tapPointer();
  ASSERT_TRUE(DiceChestObj);
  EXPECT_EQ(pointedAt(), DiceChestObj.find("One/Btn"));

  destroy(DiceChestObj);
  EXPECT_FALSE(onPage("LobbyMenu/TopButton/grid").shown());
  setLesson(9);
  run(0.2f);
  EXPECT_TRUE(onPage("LobbyMenu/TopButton/grid").shown());
}

TEST_F(Tutorial, ExplainsCastlesAndRentedDiceOnce) {
  Data_string[ST_characterdata_string::TutorialProcessData] = "1#1#1#1#1#1#1#1#1#1#1#1#0#0";
  setLesson(9);
  Data_int[ST_characterdata_int::grade] = 3;  // the game was closed when the player's class rose
  ChangeUI(UI_STATE::lobby);
  run(2);
  EXPECT_TRUE(wasSent("13:57,1,13"));
  Data_string[ST_characterdata_string::TutorialProcessData] = "1#1#1#1#1#1#1#1#1#1#1#1#0#1";
  closeText();
  EXPECT_EQ(pointedAt(), lobbyMenu().find("BtnDice"));
  tapPointer();
  EXPECT_EQ(pointedAt(), lobbyPage(UI_STATE::dicesetting).find("GrandCastle/Select/Castle"));
  tapPointer();
  EXPECT_EQ(pointedAt().name(), "BtnEnhance");
  tapPointer();
  EXPECT_TRUE(wasSent("13:71,0,,"));

  ChangeUI(UI_STATE::lobby);
  GameManager::ReceiveDataST("210,3,$");
  for (int line = 0; line < 5; ++line) {
    EXPECT_EQ(TutorialTalkObject.shown("Dice"), line < 3);
    closeText();
  }
  EXPECT_FALSE(TutorialTalkObject);
  EXPECT_TRUE(wasSent("13:57,1,12"));
}

}  // namespace
