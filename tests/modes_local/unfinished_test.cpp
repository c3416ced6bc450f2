// The game is closed in a battle, or before the server has paid it.
#include "local_battle_test.h"
#include "net/answers.h"
#include "ui/message_box.h"

namespace {

TEST_F(LocalBattleTest, IsPaidOnceWhenTheGameStartsAgain) {
  using enum BattleManager::battletype;
  struct Case {
    BattleManager::battletype mode;
    bool isWon;  // else the game dies in the first wave
    const char *asked, *answer, *told;
  };
  for (const auto& [mode, isWon, asked, answer, told] :
       {Case{single, false, "5,1#0,,Ember#", "13,True,5,-15,20,0,0,0,0,0,0,0,0,1,-15", "-15"},
        {single, true, "5,0#1,,Ember#", "13,True,5,30,100,0,1,10,0,0,0,0,2,0,31", "+31"},
        {single, true, "5,0#1,,Ember#", "13,False,5,30,100,0,1,10,0,0,0,0,2,0,31", "+110"},
        {coop_ai, false, "35,1,False#,Ember#", "13,True,35,4,1", "+5"},
        {randomtotalwar, false, "44,1,0,", "13,True,44", "1"}}) {
    begin(mode, 1);
    ASSERT_TRUE(runUntil([] { return monstergenerate::instance->WaveCount == 1; }, 20));
    if (isWon) BattleManager::instance->HeartBreak(9, 0, false);
    close();
    for (int starts = 0; starts < 2; ++starts) {  // the first one finds no server
      open();
      requests.clear();
      GameManager::onGameStart.run();
      ASSERT_EQ(requests.size(), 1u);
      EXPECT_TRUE(requests[0].starts_with(asked)) << requests[0];
    }
    GameManager::ReceiveDataHeader(answer);
    EXPECT_NE(ProcessButton::messageBoxpopup.textOf("DescText").find(told), std::string::npos) << asked;
    requests.clear();
    GameManager::onGameStart.run();
    EXPECT_TRUE(requests.empty());
  }
}

}  // namespace
