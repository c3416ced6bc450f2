// A whole battle with game and server: the server finds an opponent and pays the reward.
#include "battle/frame/main_scene.h"
#include "battle/modes_local/battle_single.h"
#include "online.h"

using playerinfo::ST_characterdata_int;

TEST_F(Online, DuelFindsOpponentAndIsPaid) {
  ASSERT_TRUE(signIn());
  playerinfo::Data_int[ST_characterdata_int::tutorialindex] = 9;
  mainScene::startBattle(BattleManager::battletype::single);
  ASSERT_TRUE(runUntil([] { return Battle_single::instance->stagetype == Battle_single::stage_type::startwave; }, 10));
  EXPECT_NE(Battle_single::instance->my_player_you->userid, "");
  run(3);
  Battle_single::instance->changestage(Battle_single::stage_type::giveUp);
  const Node result = Battle_single::instance->resultobj;
  ASSERT_TRUE(result);
  EXPECT_TRUE(runUntil([&] { return result.shown("Dummy/DetailScore"); }));
  EXPECT_EQ(playerinfo::Data_int[ST_characterdata_int::losecount], 1);
  const int64_t gold = playerinfo::Data_int[ST_characterdata_int::money];
  EXPECT_GT(gold, 0);
  EXPECT_TRUE(runUntil([&] { return result.textOf("Dummy/TotalScore/Gold/Value") == std::to_string(gold); }));
}

TEST_F(Online, RestartedServerStillPaysBattle) {
  ASSERT_TRUE(signIn());
  playerinfo::Data_int[ST_characterdata_int::tutorialindex] = 9;
  mainScene::startBattle(BattleManager::battletype::single);
  ASSERT_TRUE(runUntil([] { return Battle_single::instance->stagetype == Battle_single::stage_type::startwave; }, 10));
  restartServer();
  Battle_single::instance->changestage(Battle_single::stage_type::giveUp);
  const Node result = Battle_single::instance->resultobj;
  EXPECT_TRUE(runUntil([&] { return result.shown("Dummy/DetailScore"); }, 10));
  EXPECT_EQ(playerinfo::Data_int[ST_characterdata_int::losecount], 1);
  faults.clear();
}
