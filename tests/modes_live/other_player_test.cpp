// The opponent is away for a moment or has left: the battle waits, then continues without them.
#include "engine/clock.h"
#include "engine/format.h"
#include "tests/modes_live/duel_test.h"
#include "ui/loaders.h"

namespace {

struct OtherPlayer : DuelTest {
  std::vector<std::string> sentTexts;  // sent to the battle server

  void SetUp() override {
    DuelTest::SetUp();
    startFight();
  }
  void startFight() {
    receive("4,,1|1$");
    ProcessButton::connections.SendServerTCP = [this](const std::string& text, int) { sentTexts.push_back(text); };
    sentTexts.clear();
  }
  static void receiveNow(const std::string& messages) { GameManager::ParsePacket("0*" + messages); }
  void wait(float seconds) {
    for (int i = 0; i < int(seconds * 60); ++i) Loop::tick();
    // Keeps only the reports that the countdown for the absent player is over (47).
    std::erase_if(sentTexts, [](const auto& text) { return parseInt(split(text, ',')[0]) != 47; });
  }
};

TEST_F(OtherPlayer, PausesTheBattleWhileAway) {
  const auto box = [] { return ProcessButton::uiRoot().findOptional("base/ConnectingPopUp(Clone)"); };
  receiveNow("66,1,2$");
  EXPECT_EQ(box().textOf("remain"), "2 / 3");
  EXPECT_EQ(box().textOf("count"), "5");
  const float time = BattleManager::instance->TotalTime;
  wait(2.5f);
  EXPECT_EQ(box().textOf("count"), "3");
  EXPECT_EQ(BattleManager::instance->TotalTime, time);
  receiveNow("66,0,$");
  EXPECT_FALSE(box());
  wait(4);
  EXPECT_GT(BattleManager::instance->TotalTime, time);
  EXPECT_EQ(sentTexts, std::vector<std::string>{});

  receiveNow("73,,$66,1,3$");
  wait(5.5f);
  EXPECT_FALSE(box());
  EXPECT_EQ(sentTexts, std::vector<std::string>{"47,"});
  receiveNow("23,ann,$56,,$");
  EXPECT_TRUE(BattleManager::instance->isSoloPlaying);
  EXPECT_TRUE(BattleManager::instance->battleObj.shown("Waiting"));
  EXPECT_FALSE(BattleManager::instance->isPause);
}

TEST_F(OtherPlayer, TriggersThePendingReportByLeaving) {
  using enum LiveBattle::stage_type;
  const struct {
    LiveBattle::stage_type stage;
    std::vector<std::string> reports;
  } cases[] = {{normal, {}},
               {readyToStart, {"28,"}},
               {startwave, {"44,"}},
               {bossspawn_prevReaction, {"45,"}},
               {bossspawn, {"27,500|-1"}},
               {bosstime, {"23,"}}};
  for (const auto& [stage, reports] : cases) {
    startAs("ann");
    startFight();
    Battle_pvp::instance->stagetype = stage;
    Battle_pvp::instance->hasReported = stage != normal;  // no reports while monsters are still coming
    Battle_pvp::instance->monsterHpSum = 1001;
    Battle_pvp::instance->monsterHpSum_Enemy = -3;
    receiveNow("56,,$56,,$");
    EXPECT_EQ(sentTexts, reports) << "stage " << int(stage);
  }
}

// If a message arrives far too late, the two boards differ. The game then asks the server to synchronise them.
TEST_F(OtherPlayer, VeryLateMessagesAreReported) {
  const struct {
    const char* time;
    bool returns;
    std::vector<std::string> reports;
  } cases[] = {{"8.5", false, {}}, {"7.5", false, {"17,2500"}}, {"7.5", true, {}}, {"0", false, {}}};
  for (const auto& [time, returns, reports] : cases) {
    sentTexts.clear();
    BattleManager::instance->TotalTime = 10;
    GameManager::isReturning = returns;
    GameManager::ParsePacket(time + std::string("*7,ben,1$"));
    EXPECT_EQ(sentTexts, reports) << time;
  }
}

TEST_F(OtherPlayer, HasAPingIndicator) {
  const struct {
    const char* message;
    int ping;
  } cases[] = {{"74,ben,3#7$", 3}, {"74,ann,3#7$", 7}, {"74,ann,3#x$", 0}, {"74,ann,5$", 0}, {"56,,$74,ann,3#7$", 10}};
  for (const auto& [message, ping] : cases) {
    receiveNow(message);
    EXPECT_EQ(BattleManager::instance->enemyServerPing, ping) << message;
    EXPECT_EQ(sentTexts.back(), "52,");
  }
}

TEST_F(OtherPlayer, CatchingUpCausesNoExtraShots) {
  std::vector<int> draws;
  for (const float speed : {1.f, 2.f}) {
    startAs("ann");
    startFight();
    side("ann").place(3, {1, 7, 5, 3}, false);
    monstergenerate::instance->SpawnMonster(true, 1, 70000, 1'000'000'000, 10, 1'000'000'000);
    Clock::setScale(speed);
    while (BattleManager::instance->TotalTime < 5) Loop::tick();
    draws.push_back(BattleManager::instance->randCountList()[size_t(BattleManager::streamOf(true, 3))]);
  }
  EXPECT_GT(draws[0], 5);
  EXPECT_NEAR(draws[0], draws[1], 3) << "the same battle time must lead to nearly the same number of draws";
}

}  // namespace
