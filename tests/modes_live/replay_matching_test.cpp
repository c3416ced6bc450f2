// From the search for an opponent into a battle and out of it, led by the servers' messages.
#include "battle/modes_live/live_battle.h"
#include "core/text_manager.h"
#include "lobby/battle_entry/entry.h"
#include "lobby/battle_entry/matchmaking.h"
#include "tests/modes_local/local_battle_test.h"
#include "ui/message_box.h"
#include "ui/screens.h"

namespace {

using ProcessButton::Matchingobj;

struct Matching : LocalBattleTest {
  std::vector<std::string> sent;  // the channel's number, then the text

  void SetUp() override {
    ProcessButton::connections.SendServerTCP = [this](const std::string& text, int channel) {
      sent.push_back(std::to_string(channel) + " " + text);
    };
    ProcessButton::connections.isConnected = [](int) { return true; };
    mainScene::open();
  }
  void receive(const std::string& messages) {
    sent.clear();
    GameManager::ReceiveDataTCP(messages);
    Loop::tick();
  }
};

TEST_F(Matching, BothPlayersJoinTheBattleServer) {
  for (const auto& [message, later, reply] :
       {std::tuple("52,77,1|me|1|you$", 0, "0 37,1|77|you"), {"52,77,1|you|2|me$", 1, "0 37,2|77|you"}}) {
    ProcessButton::sendMatchRequest(wire::Totalpacket_type_battle::pt_JoinFriendRoom, "4821");
    receive(message);
    EXPECT_TRUE(Matchingobj);
    const auto isSent = [&] { return std::ranges::count(sent, reply) == 1; };
    EXPECT_EQ(isSent(), later == 0);
    EXPECT_TRUE(runUntil(isSent, later + 1));
    receive("48,,$");
    EXPECT_FALSE(Matchingobj);
  }
}

TEST_F(Matching, ServerOpensTheBattleAndShowsMessages) {
  receive("54,,1,5000$");
  EXPECT_FALSE(Matchingobj) << "a search that was cancelled must not open the window";
  receive("47,,0|main||GM_BELL|SVR_TEXT_OWNERAWAY|$");
  receive("47,,0|main||GM_BELL|GM_TEXT_REJECT|$");
  EXPECT_EQ(ProcessButton::messageBoxpopup.textOf("DescText"), TextManager::GetString("GM_TEXT_REJECT"));
  receive("37,,3$34,,$");
  EXPECT_EQ(sent, (std::vector<std::string>{"0 12,3", "0 12,0"}));
  receive("1,,0$");
  EXPECT_EQ(ProcessButton::curUIState, ProcessButton::UI_STATE::battle_pvp);
}

TEST_F(Matching, AutoPlayStaysOnAfterReturning) {
  receive("1,,0$");
  EXPECT_FALSE(LiveBattle::running()->isResumed() || LiveBattle::running()->isAuto);
  LiveBattle::running()->toggleAuto();
  receive("1,,0$");
  EXPECT_TRUE(LiveBattle::running()->isResumed())
      << "the game must notice that it returns to a running battle, so that quests count once";
  EXPECT_TRUE(LiveBattle::running()->isAuto);
  EXPECT_TRUE(BattleManager::instance->battleObj.shown("Auto/OnLight"));
}

}  // namespace
