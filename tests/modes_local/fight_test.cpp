// The game is closed during a battle, or before the server has paid the rewards.
#include "battle/enemies/monstergenerate.h"
#include "battle/modes_local/battle_coop_ai.h"
#include "battle/modes_local/battle_total_war.h"
#include "engine/preferences.h"
#include "tests/net/online.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/screens.h"
#include "wire/requests.h"

using namespace ProcessButton;

namespace {

struct ClosedGame : Online {
  void restartGame() {
    Loop::reset();
    FileManager::id.clear();
    preferences::reload();
    PlainContent::open();
    ASSERT_TRUE(signIn());
  }
  bool showsMessage(std::string_view words) {
    return runUntil([&] { return messageBoxpopup.textOf("DescText").find(words) != std::string::npos; });
  }
};

TEST_F(ClosedGame, IsPaidOnceForItsProgress) {
  const int64_t& keys = playerinfo::Data_int[playerinfo::ST_characterdata_int::card];
  ASSERT_TRUE(signIn());
  ChangeUI(UI_STATE::battle_coop_ai);
  ASSERT_TRUE(runUntil([] { return inBattle() && monstergenerate::instance->WaveCount == 1; }, 10));
  serverClockOffset += 2 * 60 * 1000;
  restartGame();
  EXPECT_TRUE(showsMessage("stage 1"));
  EXPECT_TRUE(runUntil([&] { return keys > 0; }));
  const int64_t paid = keys;
  restartGame();
  run(3);
  EXPECT_FALSE(messageBoxpopup);
  EXPECT_EQ(keys, paid);
}

TEST_F(ClosedGame, KeepsItsPaidTotalWar) {
  const int64_t& tickets = playerinfo::Data_int[playerinfo::ST_characterdata_int::fortressTicket];
  const auto enter = [] { fight::requestBattle(Totalpacket_type::startRandomTotalWar, "", "1"); };
  ASSERT_TRUE(signIn());
  const int64_t before = tickets;
  enter();
  while (http::running()) http::pump();  // the answer arrives, but the game is closed before it opens the battle
  restartGame();
  EXPECT_EQ(tickets, before - 1);
  enter();
  ASSERT_TRUE(runUntil([] { return inBattle() && Battle_RandomTotalWar::instance->wave == 1; }));
  EXPECT_EQ(tickets, before - 1);
  serverClockOffset += 2 * 60 * 1000;
  restartGame();
  EXPECT_TRUE(showsMessage("wave 1"));
}

TEST_F(ClosedGame, IgnoresAWarEntryDuringAnotherBattle) {
  ASSERT_TRUE(signIn());
  fight::requestBattle(Totalpacket_type::startRandomTotalWar, "", "1");
  fight::saveProgress({Totalpacket_type::BattleReward, "1"});  // a duel starts before the answer arrives
  run(1);
  EXPECT_FALSE(inBattle());
}

}  // namespace
