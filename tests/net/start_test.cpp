// The way to the loaded account, with a good server, a bad one and none.
#include "core/game_data.h"
#include "engine/date.h"
#include "engine/touch.h"
#include "lobby/shell/screens.h"
#include "online.h"

using playerinfo::ST_characterdata_int;

TEST_F(Online, ANewPlayerIsSignedInWithinAMoment) {
  const auto start = std::chrono::steady_clock::now();
  ASSERT_TRUE(signIn());
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(900));   // 300 on an idle machine: bench/net.cpp
  EXPECT_EQ(playerinfo::Data_int[ST_characterdata_int::deck1_5], 5);
  EXPECT_EQ(playerinfo::inventory_Dice.size(), 5);
  EXPECT_GT(GameDataManager::dataversion, 0);
  EXPECT_EQ(ProcessButton::curUIState, ProcessButton::UI_STATE::lobby);

  const std::string player = FileManager::id;
  Loop::reset();
  FileManager::id.clear();
  ProcessButton::uiRoot();
  ASSERT_TRUE(signIn());
  EXPECT_EQ(FileManager::id, player) << "a guest comes back";
}
