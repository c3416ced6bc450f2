// The event page, event quests, and the hunt for the boss of the week.
#include "core/playerinfo.h"
#include "lobby/events/event_quests.h"
#include "lobby/shell/badges.h"
#include "lobby/shell/lobby.h"
#include "net/answers.h"
#include "tests/lobby/lobby_test.h"

using namespace ProcessButton;
using playerinfo::ST_characterdata_string;
using std::string;

namespace {

struct Events : LobbyTest {
  void SetUp() override {
    LobbyTest::SetUp();
    eventPeriods = "2001-01-01,2099-12-31###2001-01-01,2099-12-31";
    playerinfo::Data_string[ST_characterdata_string::SpecialEvent] = "1*1*1#0*2*3##0*7*1";
    playerinfo::Data_string[ST_characterdata_string::MonthlyEvent] = "0*8*1#0*9*0#0*10*0#0*11*0#0*12*0#0*13*0#0*14*0#0*15*3";
    curUIState = UI_STATE::none;
    ChangeUI(UI_STATE::Event);
    run(1);
    sent.clear();
  }
  static void record(const string& fields) { GameManager::ReceiveDataST(fields); }
  static Node window(const char* name) { return uiRoot().find("base").findOptional(string(name) + "(Clone)"); }
  static std::vector<Node> rows(Node window) { return window.find("Scroll/Grid").children(); }
};

TEST_F(Events, PageListsCurrentEvents) {
  const Node list = lobbyPage(UI_STATE::Event).find("Bottom/OpenEvent/Scroll/Grid");
  ASSERT_EQ(list.childCount(), 2);
  EXPECT_EQ(list.child(0).textOf("Period"), "2001-01-01 ~ 2099-12-31");
  for (const Node banner : list.children()) EXPECT_TRUE(banner.shown("RedDot"));
  EXPECT_EQ(badge(RedDot::event), 3);
  list.child(1).get<TouchArea>()->click();
  EXPECT_EQ(newlySent(), std::vector<string>{"13:60,2,,"});
  eventPeriods = "2001-01-01,2001-01-07###2001-01-01,2099-12-31";
  run(1.1f);
  EXPECT_EQ(list.childCount(), 1) << "an event that has ended must disappear";
  EXPECT_EQ(badge(RedDot::event), 2);
}

TEST_F(Events, CompletedQuestIsClaimedByItsPlace) {
  record("200,2,-1");
  const Node quests = window("SpecialCheckPopUp");
  ASSERT_EQ(rows(quests).size(), 3u) << "an empty place must not get a row";
  EXPECT_TRUE(rows(quests)[0].shown("BtnReward/BtnRewardComplete"));
  EXPECT_FALSE(rows(quests)[2].shown("BtnReward/BtnRewardGet")) << "must not be claimable, as only 1 of 2 is done";
  tap(rows(quests)[1], "BtnReward/BtnRewardGet");
  EXPECT_EQ(newlySent(), std::vector<string>{"13:58,1,2,"});
  record("1,33,1*1*1#1*2*3##0*7*2$200,2,1");
  EXPECT_EQ(window("SpecialCheckPopUp"), quests) << "must refill the open window, not open a new one";
  EXPECT_FALSE(rows(quests)[1].shown("BtnReward/BtnRewardGet"));
  tap(rows(quests)[2], "BtnReward/BtnRewardGet");
  EXPECT_EQ(newlySent(), std::vector<string>{"13:58,3,2,"});
}

TEST_F(Events, MonthShowsOneWeekAtATime) {
  playerinfo::Data_int[playerinfo::ST_characterdata_int::MonthAttendance] = 8;
  record("200,3,-1");
  const Node month = window("CheckMissionPopUp");
  EXPECT_TRUE(month.shown("AllTap/Tap1/Notice") && month.shown("AllTap/Tap2/Notice"));
  EXPECT_FALSE(month.shown("AllTap/Tap1/cover"));
  EXPECT_EQ(rows(month).size(), 7u);
  EXPECT_FALSE(rows(month)[6].shown("Cover"));
  tap(month, "AllTap/Tap2/cover");
  EXPECT_EQ(rows(month).size(), 1u);
  record("200,3,6");
  EXPECT_EQ(rows(month).size(), 7u) << "must stay at the week of the claimed quest";
}

TEST_F(Events, BossHuntRewardsItsGoals) {
  record("195,1,1#2001-01-01#2099-12-31#0##event_boss#4&5#10#1&500#50#2&20##$195,2,12$195,3,0#0#0");
  const Node page = lobbyPage(UI_STATE::Event);
  EXPECT_TRUE(page.shown("TopMenu/BattleEventTap/Notice"));
  tap(page, "TopMenu/BattleEventTap/Disable");
  tap(page, "Bottom/BattleEvent/Scroll/Grid/BattleEvent");
  const Node hunt = window("SpecialEventPopUp");
  EXPECT_TRUE(hunt.textOf("EventQuest/Label").ends_with("Hush, Rustblade")) << hunt.textOf("EventQuest/Label");
  EXPECT_EQ(hunt.textOf("EventQuest2/Count"), "(12/50)");
  EXPECT_FALSE(hunt.shown("EventQuest2/BtnGet"));
  EXPECT_FALSE(hunt.shown("EventQuest/Cover") || hunt.shown("EventQuest3"));
  tap(hunt, "EventQuest/Reward");
  EXPECT_EQ(newlySent(), std::vector<string>{"13:50,0,,"});
  record("195,3,1#0#0$195,4");
  EXPECT_TRUE(hunt.shown("EventQuest/Cover"));
  EXPECT_FALSE(page.shown("TopMenu/BattleEventTap/Notice"));
}

}  // namespace
