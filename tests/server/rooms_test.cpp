// Two players meet and fight. The tests send the same messages as real games.
#include "rooms.h"

#include "engine/date.h"
#include "engine/format.h"
#include "server/battle_room.h"

using server::Channel;

namespace {

// Returns the server's description of a new player, which doesn't depend on what the player's game reports.
std::string serverSetUp(const std::string& id) {
  return "15," + id + ",Player" + id +
         ",0,0,1|105|1|1|2|1|3|1|4|1|5|1|0|0|0|0|0|0|0|0|0||0_1_0_0_0#0_1_0_0_0#0_1_0_0_0#0_1_0_0_0#0_1_0_0_0|0|0|0|0|1|0|"
         "0_0_0_0_0_0_0_0|$";
}

// A snapshot of a battle at second 4, as a game sends it.
const std::string stageClock = "#1#2#3#4#5#6#7#8#9#10#11#12#13#14#15#16#17#4";
const std::string snapshot = "13,boards@monsters@@1^4^10^100^0" + stageClock + "@mines@9";

}  // namespace

TEST_F(Rooms, RunsDuel) {
  EXPECT_EQ(a->send("1,5|1500|1200|0", Channel::match), "0*54,,1,5000$");
  EXPECT_EQ(b->send("1,5|1500|1200|0", Channel::match), "0*54,,1,5000$ 0*52,1,1|A|1|B$");
  EXPECT_EQ(a->receive(), "0*52,1,1|A|1|B$");
  play({{'A', "37,1|1|B", "", ""},
        {'B', "37,1|1|A", "0*10,,1|1$", "="},
        {'A', "37,1|1|B", "0*10,,1|1$", ""},  // on a new connection
        {'A', "2," + setUp, "", ""},
        {'B', "2," + setUp, "0*1,,0$" + serverSetUp("A") + serverSetUp("B") + "31,,1#1#1$19,,?|A|1|B|2|0$4,,10|1$", "="},
        {'A', "11,20", "0*3,A,2|120|1$7,A,1$", "="},
        {'A', "28,", "", ""},
        {'A', "28,", "", ""},
        {'B', "28,", "0*16,1,0$42,,1|1$4,,5|1$", "="},
        {'-', "3", "", ""},
        {'A', "44,", "", ""},
        {'B', "44,", "3.15*42,,1|1$4,,1|1$", "="},
        {'-', "10", "", ""},
        {'A', "3,7", "13.15*3,A,1|20|1$3,A,2|110|1$7,A,1$2,A,7|?|1|?$", "="},
        {'A', "6,2|2", "13.15*3,A,2|10|1$7,A,1$12,A,2|2|1$", "="},
        {'A', "6,2|3", "13.15*3,A,2|10|1$7,A,1$12,A,2|2|1$", "="},  // not enough SP
        {'A', "11,900", "13.15*3,A,2|10|1$7,A,1$", "="},            // no die in this deck earns SP
        {'A', "3,8", "13.15*3,A,2|10|1$7,A,1$2,A,8|-1|1|?$", "="},
        {'A', "5,4|3|2|7", "13.15*6,A,4|3|2|7|1|?$", "="},
        {'A', "5,4|8|2|7", "", ""},  // this kind isn't in the deck
        {'A', "7,2", "13.15*13,A,2|1$", "="},
        {'B', "4,10001|10|0|1|0", "", ""},
        {'A', "4,10001|10|0|1|1", "13.15*5,A,10001,True,0$3,A,2|20|1$7,A,1$9,B,$", "="},
        {'A', "4,10001|10|0|1|1", "", ""},
        // No die in this deck lays such an object.
        {'A', "40,Mine_lv01#True`12`False`5`1`0`0`9`500`0`0`0`0`0`None`", "", ""},
        {'A', "40,Mine_lv01#True`5`False`5`1`0`0`9`500`0`0`0`0`0`None`",
         "13.15*59,A,Mine_lv01#True`5`False`5`1`0`0`9`500`0`0`0`0`0`None`,1$", "="},
        {'B', "41,1|Boom", "", ""},  // the mine belongs to A
        {'A', "41,1|Boom", "13.15*60,A,1,Boom$", "="},
        {'A', "49,10002|True", "13.15*69,A,10002|True|1$", "="},
        {'A', "57,4", "13.15*71,A,4|0$", "="},
        {'A', "45,", "", ""},
        {'B', "45,", "13.15*42,,1|1$4,,7|1$", "="},
        {'A', "27,500|70", "", ""},
        {'B', "27,80|510", "13.15*61,A,500,80$", "="},
        {'B', "43,2.5%7&False&100^8&False&41^9&True&86|1", "", ""},
        {'A', "43,2.5%7&True&80^8&True&40^9&False&90|1", "", "0*64,A,0%0%2.5%7&True&80$"},  // only differences are reported
        {'A', "23,", "", ""},
        {'B', "23,", "13.15*42,,2|1$4,,5|1$", "="},
        {'B', "4,10001|10|3|1|1", "13.15*5,B,10001,True,3$3,B,2|110|1$7,B,1$9,A,$11,B,3|1$", "="},
        {'B', "4,10002|10|1|1|1", "13.15*5,B,10002,True,1$3,B,2|120|1$7,B,1$9,A,$11,B,1|1$4,,2|1$", "="}});
}

TEST_F(Rooms, RunsCoopBattle) {
  std::string damages;
  for (int i = 1; i < 50; ++i) damages += "|0";
  begin(2);
  play({{'A', "3,7", "3.15*3,A,1|20|2$3,A,2|90|2$7,A,2$2,A,7|?|2|?$", "="},
        {'B', "21,1|10|0|1|0", "", ""},
        {'A', "21,1|10|0|1|1", "3.15*5,A,1,True,0$3,A,2|100|2$7,A,2$3,B,2|110|2$7,B,2$", "="},  // both players are paid
        {'B', "21,2|10|1|1|0", "", ""},
        // The monster didn't reach the end on A's machine.
        {'A', "21,2|10|0|1|1", "3.15*5,A,2,True,0$3,A,2|110|2$7,A,2$3,B,2|120|2$7,B,2$68,,$", "="},
        {'A', "21,3|10|0|1|1", "3.15*5,A,3,True,0$3,A,2|120|2$7,A,2$3,B,2|130|2$7,B,2$", "="},
        {'B', "21,3|10|1|1|0", "", "0*68,,$"},
        {'A', "23,", "", ""},
        {'B', "23,", "3.15*42,,2|2$4,,5|2$", "="},
        {'A', "45,", "", ""},
        {'B', "45,", "3.15*42,,2|2$4,,7|2$", "="},
        {'A', "23,", "", ""},
        {'B', "23,", "3.15*42,,3|2$4,,5|2$", "="},  // after the bosses
        {'A', "53,hello", "", "0*76,A,hello$"},
        {'B', "21,1|10|2|2|1", "3.15*5,B,1,True,2$3,B,2|140|2$7,B,2$3,A,2|130|2$7,A,2$4,,2|2$", "="},
        {'B', "50,1|2|3", "", ""},  // an incomplete report
        {'B', "50,1" + damages, "0*70,B,1" + damages + "$", "="},
        {'A', "50,2" + damages, "", ""},
        {'A', "30,", "0*48,,$", ""},
        {'B', "30,", "", "0*48,,$"}});
  wait(0.1);
  EXPECT_TRUE(world->rooms.empty());
}

TEST_F(Rooms, TheFasterGameWaits) {
  begin(1);  // the wave starts at second 3.15
  play({{'A', "42,3*-0.15*0", "", ""},
        {'B', "42,3*-0.15*0", "", ""},
        {'-', "0.5", "", ""},
        {'A', "42,3*0.35*0", "", ""},
        {'B', "42,3*0.35*0", "", ""},
        {'-', "0.5", "", ""},
        {'A', "42,3*0.85*0", "", ""},
        {'B', "42,3*0.25*0", "", ""},  // has paused for 0.6 seconds
        {'-', "0.5", "", ""},
        {'A', "42,3*1.35*0", "0*63,,0.6$", ""},
        {'B', "42,3*0.75*0", "", ""},
        {'-', "0.6", "", ""},
        {'A', "42,3*1.35*0", "", ""},
        {'B', "42,3*1.35*0", "", ""},
        {'A', "7,2", "4.65*13,A,2|1$", "="}});  // the server's clock has waited, too
}

TEST_F(Rooms, DelayedReportsDoNotMoveTheClock) {
  begin(1);
  play({{'A', "42,3*-0.15*0", "", ""},
        {'B', "42,3*-0.15*0", "", ""},
        {'-', "0.5", "", ""},
        {'A', "42,3*0.35*0", "", ""},
        {'B', "42,3*0.35*0", "", ""},
        {'-', "3", "", ""},
        {'A', "42,3*1*0", "", ""},  // delayed messages arrive together
        {'B', "42,3*1*0", "", ""},
        {'A', "42,3*3.35*0", "", ""},
        {'B', "42,3*3.35*0", "", ""},
        {'-', "0.5", "", ""},
        {'A', "42,3*3.85*0", "", ""},
        {'B', "42,3*3.85*0", "", ""},
        {'A', "7,2", "7.15*13,A,2|1$", "="}});
}

TEST_F(Rooms, PausesForAGameInTheBackground) {
  begin(1);
  play({{'A', "48,2", "", "0*66,1,1$"},
        {'-', "4", "", ""},
        {'A', "46,", "0*23,A,$", "0*66,0,$ 0*23,B,$"},
        {'A', "7,2", "3.15*13,A,2|1$", "="},  // the server's clock has paused
        {'A', "48,2", "", "0*66,1,2$"},
        {'-', "5", "", ""},
        {'B', "47,", "", "0*23,B,$56,,$"},
        {'B', "45,", "", "3.15*42,,1|1$4,,7|1$"},
        {'B', "27,80|510", "", "3.15*61,A,510,80$"},
        {'B', "4,5|10|0|2|0", "", "3.15*5,A,5,True,0$3,A,2|110|1$7,A,1$"}});
}

TEST_F(Rooms, SendsMissedMessagesAfterAReturn) {
  begin(2);
  play({{'A', "48,2", "", "0*66,1,1$"},
        {'B', "3,7", "", "3.15*3,B,1|20|2$3,B,2|90|2$7,B,2$2,B,7|?|2|?$"},
        {'A', "46,", "3.15*3,B,1|20|2$3,B,2|90|2$7,B,2$2,B,7|?|2|?$ 0*23,A,$", "0*66,0,$ 0*23,B,$"},
        {'A', "48,2", "", "0*66,1,2$"},
        {'B', "21,1|10|1|1|0", "", ""}});  // A's machine may see this monster differently, but it is away
  wait(9);
  EXPECT_TRUE(b->receive().ends_with("4,,2|2$ 0*23,B,$")) << "the server must decide without A's report";
  EXPECT_TRUE(a->send("46,").ends_with("4,,2|2$ 0*23,A,$"));

  begin(1);
  play({{'A', "48,2", "", "0*66,1,1$"},
        {'B', "22,", "", "3.15*43,B,$ 0*23,B,$"},  // giving up must work while the opponent is away
        {'A', "46,", "3.15*43,B,$ 0*23,A,$", "0*66,0,$ 0*23,B,$"}});

  begin(1);
  a->send("48,2");
  wait(9);
  b->receive();
  play({{'B', "22,", "", "4.05*43,B,$"}, {'A', "46,", "0*23,A,$42,,1|1$43,B,$", ""}});
}

TEST_F(Rooms, RestoresABattleFromASnapshot) {
  const std::string boards = "0*1,,0$" + serverSetUp("A") + serverSetUp("B") + "31,,1#1#1$4,,12|1$";
  begin(1);
  wait(2);
  b->send("7,2");
  a->receive();
  a->disconnect(Channel::battle);
  EXPECT_EQ(b->receive(), "0*66,1,1$");
  wait(9);  // the server must notice by itself that the countdown is over
  EXPECT_EQ(b->receive(), "0*23,B,$56,,$");
  a->connect(Channel::battle);
  const std::string restoredBoards = "16,1,4$30,,1$26,B,boards$27,B,monsters,1$28,B,$58,B,mines$57,B,$";
  play({{'A', "16," + setUp, boards, "0*24,,$22,,$"},
        {'A', "12,0", "", ""},
        // Too late for the snapshot, so the action must be repeated after it.
        {'B', "3,4", "", "6.05*3,B,1|20|1$3,B,2|90|1$7,B,1$2,B,4|?|1|?$"},
        {'B', snapshot, "0*51,,?|A|1|B|2|0$" + restoredBoards + "55,B,1|4|10|100|0" + stageClock + "$",
         "0*" + restoredBoards},
        {'A', "15,", "0*16,1,4$ 6.05*3,B,1|20|1$3,B,2|90|1$7,B,1$2,B,4|?|1|?$ 0*23,A,$ 0*42,,1|1$23,A,$",
         "0*51,,?|A|1|B|2|0$ 0*16,1,4$ 0*23,B,$"},
        {'A', "7,2", "4.15*13,A,2|1$", "="}});
}

TEST_F(Rooms, LimitsMissedMessages) {
  begin(1);
  b->send("22,");
  a->send("48,2");
  for (int i = 0; i < 30'000; ++i) b->send("20,1");
  EXPECT_LT(a->send("46,").size(), 200'000u);
}

// Otherwise the first monsters would reach the castles, as neither player can summon a die.
TEST_F(Rooms, PausesWhenBothPlayersAreSilent) {
  begin(1);
  wait(7.2);
  EXPECT_FALSE(a->connected(Channel::battle) || b->connected(Channel::battle));
}

TEST_F(Rooms, ReportsSilenceBeforeDisconnecting) {
  begin(1);
  wait(4.1);
  EXPECT_TRUE(a->send("51,").ends_with("74,A,0#4$")) << "4 turns the connection lamp beside B's name red";
}

// A reports (17) that it received B's actions too late. The server asks B for a snapshot, as after a reconnect.
TEST_F(Rooms, ResyncsAfterANetworkOutage) {
  const std::string reentry = "0*1,,0$" + serverSetUp("A") + serverSetUp("B") + "31,,1#1#1$4,,12|1$",
                    snapshotRequest = "0*24,,$22,,$";
  const std::string skill = "3.15*13,A,2|1$", late = "17,5000";
  begin(1);
  play({{'A', late, "", snapshotRequest},
        {'A', late, "", ""},
        {'A', "7,2", skill, skill},  // continues to play
        {'B', "4,9|10|0|1|0", "", ""},
        {'B', snapshot, "3.15*5,A,9,True,0$3,A,2|110|1$7,A,1$9,B,$ " + reentry,
         "3.15*5,A,9,True,0$3,A,2|110|1$7,A,1$9,B,$"}});
  a->send("12,0");
  EXPECT_TRUE(a->send("15,").starts_with("0*16,1,4$ " + skill)) << "the action must be repeated for the restored boards";
  b->receive();

  // A leaves for a moment before the snapshot arrives.
  play({{'A', late, "", snapshotRequest}, {'A', "48,2", "", "0*66,1,1$"}, {'B', snapshot, "", ""}});
  play({{'A', "46,", "0*23,A,$", "0*66,0,$ 0*23,B,$"}, {'A', "7,2", "4.15*13,A,2|1$", "="}});
  play({{'A', late, "", snapshotRequest}, {'B', "13,", "0*23,A,$", "0*23,B,$"}, {'A', late, "", ""}, {'-', "21", "", ""}});
}

// A boss removed a die of B on one machine, but died before that on the other.
TEST_F(Rooms, ResyncsDifferentDice) {
  const auto compare = [&](const std::string& diceOfB, int seconds) {
    bool isAsked = false;
    for (int i = 0; i < 2 * seconds; ++i, wait(0.5)) {
      a->send("33,7|8");
      isAsked |= b->send("33," + diceOfB + "|7").find("24,,1$") != std::string::npos;
    }
    return isAsked;
  };
  begin(1);
  EXPECT_FALSE(compare("8", 20));
  EXPECT_FALSE(compare("9", 4)) << "must wait, as the difference may come from an action that hasn't arrived yet";
  EXPECT_FALSE(compare("8", 1));
  EXPECT_TRUE(compare("9", 7));
  b->send("4,10001|10|4|0|0");
  b->send("13,10&100&90&A&Zeus&9999&7^1&1|5&1^|2&1&1&3^#boards@@@1^4^10^100^0" + stageClock + "@@0");
  EXPECT_EQ(a->receive(), "0*26,B,10&100&4&B&PlayerB&0&7^1&1|5&1^|2&1&1&3^#$ 0*23,A,$")
      << "must pass on only B's dice. B must not gain lives or change A's";
  EXPECT_FALSE(compare("9", 20)) << "after a wrong report, the server must wait longer before it asks again";
  EXPECT_TRUE(compare("9", 50));
  b->send("13,10&100&4&B&PlayerB&0&7^1&1|5&1^|40&1&1&3^#boards@@@1^4^10^100^0" + stageClock + "@@0");
  EXPECT_EQ(a->receive(), "0*23,A,$") << "must refuse a die that isn't in B's deck";
}

struct ComingBack : Rooms {
  void SetUp() override {
    begin(1);
    a->disconnect(Channel::battle);
    wait(9);
    a->connect(Channel::battle);
    a->send("16," + setUp);
    a->send("12,0");
    b->receive();
  }

  // A reconnects again and again, but never confirms that the boards are restored.
  void holdUp(bool isNoticed) {
    const std::string continuesAlone = "0*23,B,$56,,$";
    int pausedSeconds = 0;
    do {
      b->send(snapshot);
      for (int second = 0; second < 10; ++second, ++pausedSeconds) {
        for (Player* player : {a.get(), b.get()}) player->send("51,");
        wait(1);
      }
      b->receive();
      if (isNoticed) a->disconnect(Channel::battle);
      EXPECT_EQ(b->receive(), isNoticed ? continuesAlone : "");
      a->connect(Channel::battle);
      ASSERT_LE(pausedSeconds, 60);
    } while (!a->send("16," + setUp).starts_with("0*33,,3$"));
    EXPECT_GE(pausedSeconds, 50);
    EXPECT_EQ(b->receive(), isNoticed ? "" : continuesAlone);
    EXPECT_EQ(a->post(1, "0").find("A#B#"), std::string::npos) << "the game must not offer to reconnect";
  }
};

TEST_F(ComingBack, AnInvalidSnapshotEndsTheBattleWithoutAWinner) {
  play({{'B', "13,a@b@c@d@e", "0*33,,3$", "="}});
  EXPECT_EQ(world->takeOutcomes("B", server::Fight::duel).at(0).ending, server::Ending::open);
}

TEST_F(ComingBack, PausesIfTheOtherPlayerLeavesMeanwhile) {
  b->send(snapshot);
  b->send("48,2");
  EXPECT_TRUE(a->send("15,").ends_with("0*66,1,1$"));
  wait(5);
  EXPECT_TRUE(b->send("46,").ends_with("0*23,B,$"));
  EXPECT_EQ(a->receive(), "0*66,0,$ 0*23,A,$");
  EXPECT_EQ(a->send("7,2"), "4.15*13,A,2|1$") << "the battle must have paused";
  b->receive();
  EXPECT_EQ(b->send("45,"), "") << "stages must wait for both players again";
}

TEST_F(ComingBack, DisconnectsAGameThatDoesNotLoadTheSnapshot) {
  wait(14);
  EXPECT_TRUE(a->connected(Channel::battle));
  b->send("51,");
  wait(2);
  EXPECT_FALSE(a->connected(Channel::battle))
      << "a game that asks for a snapshot and then falls silent must be disconnected";
  a->disconnect(Channel::battle);
  EXPECT_TRUE(b->receive().ends_with("0*23,B,$56,,$"));
  a->connect(Channel::battle);
  a->send("51,");
  EXPECT_FALSE(a->connected(Channel::battle)) << "a game must not continue without restoring the battle";
}

TEST_F(ComingBack, LimitsTheTotalPauseOfADuel) { holdUp(true); }
TEST_F(ComingBack, LimitsTheTotalPauseWithDeadConnections) { holdUp(false); }

// A is back after a moment and still shows the duel. B is losing, and doesn't send the snapshot that A needs.
struct Withheld : Rooms {
  void SetUp() override {
    begin(1);
    a->disconnect(Channel::battle);
    wait(2);
    a->connect(Channel::battle);
    a->send("46,");
    a->send("16," + setUp);
    EXPECT_TRUE(b->receive().ends_with("0*24,,$22,,$"));
  }
  void TearDown() override {
    b->disconnect(Channel::battle);
    wait(9);
    EXPECT_TRUE(a->receive().ends_with("0*23,A,$56,,$")) << "A must be able to continue alone";
    a->send("4,10001|10|4|1|0");
    EXPECT_EQ(world->takeOutcomes("A", server::Fight::duel).at(0).ending, server::Ending::won);
    EXPECT_EQ(world->takeOutcomes("B", server::Fight::duel).at(0).ending, server::Ending::lost);
  }
};

TEST_F(Rooms, APlayerWhoLeftDoesNotWinAnAbortedBattle) {
  begin(1);
  for (Player* player : {b.get(), a.get()}) {
    player->disconnect(Channel::battle);
    wait(9);
  }
  wait(61);
  EXPECT_EQ(world->takeOutcomes("A", server::Fight::duel).at(0).ending, server::Ending::won)
      << "A must win, having continued alone";
  EXPECT_EQ(world->takeOutcomes("B", server::Fight::duel).at(0).ending, server::Ending::lost);
}

TEST_F(Withheld, LeavingDoesNotAvoidADefeat) {}
TEST_F(Withheld, SendingNoSnapshotDoesNotAvoidADefeat) {
  for (int waited = 0; waited < 65; waited += 5, wait(5))
    for (Player* player : {a.get(), b.get()}) player->send("51,");
  EXPECT_FALSE(b->connected(Channel::battle));
}
TEST_F(Withheld, AnInvalidSnapshotDoesNotAvoidADefeat) {
  EXPECT_EQ(b->send("13,a@b@c@d@e"), "0*23,B,$");
  a->receive();
  EXPECT_EQ(a->send("7,2"), "3.15*13,A,2|1$") << "the duel must continue";
}

// Otherwise a player could wait until the opponent gives up. A player isn't late only because the other one reports a
// stage's end earlier.
TEST_F(Rooms, DisconnectsPlayersWhoDoNotReportTheEndOfAStage) {
  const auto expectDisconnectAfter = [&](int seconds) {  // A's connection stays alive, but sends no reports
    for (int waited = 0; waited < seconds; waited += 5) {
      EXPECT_TRUE(a->connected(Channel::battle)) << waited;
      for (Player* player : {a.get(), b.get()}) player->send("51,");
      wait(5);
    }
    EXPECT_EQ(a->connected(Channel::battle), false);
    a->connect(Channel::battle);
  };
  begin(1);
  b->send("45,");
  expectDisconnectAfter(85);
  begin(2);
  b->send("23,");
  expectDisconnectAfter(125);
  begin(1);
  play({{'A', "45,", "", ""},
        {'B', "45,", "3.15*42,,1|1$4,,7|1$", "="},
        {'A', "27,0|0", "", ""},
        {'B', "27,0|0", "3.15*61,A,0,0$", "="}});
  wait(5);
  b->send("23,");  // B's boss is dead; A may take longer
  // A leaves for a moment.
  play({{'A', "48,2", "", "0*66,1,1$"}, {'-', "3", "", ""}, {'A', "46,", "0*23,A,$", "0*66,0,$ 0*23,B,$"}});
  expectDisconnectAfter(90);
  begin(1);
  b->send("48,2");
  wait(9);
  b->send("46,");
  b->send("12,0");
  expectDisconnectAfter(65);  // A doesn't send the snapshot that B needs
  for (Player* player : {a.get(), b.get()}) player->send("1,5|1500|1200|0", Channel::match);
  for (Player* player : {a.get(), b.get()}) {
    player->send(formatText("37,1|{0}|the other", world->roomOf(player->id)->number));
    player->send("2," + setUp);
  }
  b->send("28,");
  expectDisconnectAfter(35);  // A's game never starts the battle
}

TEST_F(Rooms, ExcludesAPlayerAfterTwoMissedReports) {
  const auto isExcludedAfterSilence = [&](Player& who) {  // keeps the connection alive, but sends no reports
    while (who.connected(Channel::battle)) {
      for (Player* player : {a.get(), b.get()}) player->send("51,");
      wait(5);
    }
    who.disconnect(Channel::battle);
    who.connect(Channel::battle);
    who.send("46,");
    return who.send("16," + setUp).starts_with("0*33,,3$");
  };
  begin(1);
  b->send("45,");  // B reports the end of the wave
  EXPECT_FALSE(isExcludedAfterSilence(*a));
  a->send("12,0");
  b->send(snapshot);
  a->send("15,");
  a->disconnect(Channel::battle);
  wait(5);
  a->connect(Channel::battle);
  a->send("16," + setUp);
  a->receive();
  EXPECT_TRUE(isExcludedAfterSilence(*b)) << "must be out after not sending a snapshot for a minute";
  EXPECT_EQ(a->receive(), "0*33,,3$") << "must end the battle, as nobody is left who could send a snapshot";
}

TEST_F(Rooms, LimitsTheNumberOfCountedMonsters) {
  begin(1);
  for (int serial = 0; serial < 500; ++serial) a->send(formatText("4,{0}|10|0|1|1", serial));
  b->receive();
  a->send("4,501|10|0|1|1");
  EXPECT_EQ(b->receive(), "");
  wait(2);
  a->send("4,501|10|0|1|1");
  EXPECT_TRUE(b->receive().ends_with("9,B,$"));
}

// Otherwise the other player's actions would be delayed, or their game would have to wait.
TEST_F(Rooms, FalseTimeReportsDoNotDelayTheOtherPlayer) {
  begin(1);
  for (int times = 0; times < 3; ++times) {
    a->send("48,2");
    wait(7);
    a->send("46,");
  }
  for (const char* command : {"51,", "52,"}) a->send(command);
  double waited = 0, seconds = 0;
  const auto report = [&](double claimed) {  // B reports the true time
    wait(0.5);
    seconds += 0.5;
    a->send(formatText("42,3*{0}*0", claimed));
    const std::string received = b->send(formatText("42,3*{0}*0", seconds - waited));
    if (const size_t ahead = received.find("63,,"); ahead != received.npos)
      waited += parseFloat(received.substr(ahead + 4, received.find('$') - ahead - 4));
  };
  for (int i = 0; i < 10; ++i) report(seconds + 21);
  const std::string action = b->send("7,2");
  EXPECT_NEAR(parseFloat(action.substr(0, action.find('*'))), 3 + seconds, 1.5);
  for (int i = 0; i < 120; ++i) report(-1e6);
  EXPECT_LT(waited, 16);

  begin(1);
  const int64_t start = time - 3000;
  const auto now = [&] { return double(time - start) / 1000; };
  const auto timeOf = [](const std::string& text) { return parseFloat(text.substr(0, text.find('*'))); };
  double began = 3.15;
  for (int wave = 0; wave < 5; ++wave) {  // in each wave, A claims to be one more second ahead
    for (Player* player : {a.get(), b.get()}) player->send("51,"), player->send("52,");
    for (int i = 0; i < 8; ++i) {
      wait(0.5);
      a->send(formatText("42,3*{0}*0", now() - began + wave + 0.9));
      b->send(formatText("42,3*{0}*0", now() - began));
    }
    for (const char* report : {"45,", "27,0|0", "23,", "44,"}) {
      a->send(report);
      began = timeOf(b->send(report));
    }
  }
  EXPECT_NEAR(timeOf(b->send("7,2")), now(), 1) << "A's false reports must not delay B's actions";
}

TEST_F(Rooms, ContinuingAloneRequiresAMinimumWait) {
  begin(1);
  play({{'B', "48,2", "0*66,1,1$", ""}, {'A', "47,", "", ""}, {'-', "5", "", ""}, {'A', "47,", "0*23,A,$56,,$", ""}});
  a->send("39,2");
  EXPECT_FALSE(world->hasUnpaidOutcome("A")) << "the battle isn't over, so it must not be paid";
}

// A game that still shows the battle sends 46 before it asks to reconnect (16).
TEST_F(Rooms, BattleContinuesAfterBothReconnect) {
  const auto loseBoth = [&] {
    for (Player* player : {a.get(), b.get()}) player->disconnect(Channel::battle);
    wait(30);
    for (Player* player : {a.get(), b.get()}) player->connect(Channel::battle), player->receive();
  };
  const std::string ask = "16," + setUp;
  begin(1);
  loseBoth();
  play({{'A', "46,", "", ""}, {'A', ask, "0*23,A,$ 0*42,,1|1$4,,1|1$23,A,$ 0*66,1,1$", ""}});  // continues, and waits for B
  b->send("46,");
  EXPECT_EQ(b->send(ask), "0*23,B,$ 0*42,,1|1$4,,1|1$23,B,$") << "must continue without a snapshot";
  EXPECT_EQ(a->receive(), "0*66,0,$ 0*23,A,$ 0*24,,$22,,$");
  a->send(snapshot);
  EXPECT_TRUE(b->receive().ends_with("4,,12|1$")) << "must wait until A's game has sent a snapshot";
  b->send("12,0");
  b->send("15,");

  loseBoth();
  EXPECT_TRUE(a->send(ask).ends_with("4,,12|1$"))
      << "after a restart, A's game must wait for one that still knows the battle";
  EXPECT_EQ(a->send("12,0"), "");
  b->send("46,");
  EXPECT_EQ(b->send(ask), "0*23,B,$ 0*42,,1|1$4,,1|1$23,B,$ 0*24,,$22,,$");
  b->send(snapshot);
  a->send("15,");

  // Both change their networks, and the server doesn't notice that the old connections are dead.
  for (Player* player : {a.get(), b.get()}) {
    player->connect(Channel::battle);
    player->send("46,");
    EXPECT_TRUE(player->send(ask).ends_with("4,,1|1$23," + player->id + ",$"));
  }
  EXPECT_TRUE(a->receive().ends_with("0*24,,$22,,$"));
  a->send(snapshot);
  b->send("12,0");
  b->send("15,");

  loseBoth();
  a->send(ask);
  EXPECT_EQ(b->send(ask), "0*33,,3$") << "must end the battle, as no game knows its state";
  EXPECT_EQ(a->receive(), "0*33,,3$");
  EXPECT_NE(a->post(13, "getTempBattleReward,,,").find("SVR_TEXT_DUELOPEN#0*+20"), std::string::npos)
      << "the lobby must show how the battle ended";
}

TEST_F(Rooms, AnAbandonedBattleDoesNotAffectTheNextOne) {
  begin(2);
  for (Player* player : {a.get(), b.get()}) player->disconnect(Channel::battle);
  wait(55);
  for (Player* player : {a.get(), b.get()}) player->connect(Channel::battle);
  begin(2);
  wait(6);
  EXPECT_EQ(a->receive(), "");
}

TEST_F(Rooms, AGameReturnsFromTheBackgroundOnADeadConnection) {
  begin(1);
  a->send("48,2");
  wait(9);
  b->send("48,2");
  EXPECT_TRUE(a->send("46,").ends_with("4,,12|1$"));
  b->connect(Channel::battle);
  EXPECT_EQ(b->send("46,"), "") << "the answer must come after the next request";
  EXPECT_TRUE(b->send("16," + setUp).ends_with("0*24,,$22,,$"))
      << "B's game still knows the battle, so it must send a snapshot";
  b->send(snapshot);
  a->send("12,0");
  EXPECT_TRUE(a->send("15,").ends_with("23,A,$"));
}

TEST_F(Rooms, PaysForABattleAfterAServerRestart) {
  begin(1);
  EXPECT_EQ(a->post(13, "getTempBattleReward,,,").find("DUELOPEN"), std::string::npos)
      << "must not pay before the battle is over";
  world->rooms.clear();  // the server has restarted
  EXPECT_EQ(a->send("46,") + a->send("16," + setUp), "0*33,,3$0*33,,3$");
  EXPECT_NE(a->post(13, "getTempBattleReward,,,").find("SVR_TEXT_DUELOPEN#"), std::string::npos);
  EXPECT_EQ(a->post(13, "getTempBattleReward,,,").find("DUELOPEN"), std::string::npos);

  begin(2);
  world->rooms.clear();
  EXPECT_NE(a->post(13, "getTempBattleReward,,,").find("SVR_TEXT_BATTLEOVER#"), std::string::npos)
      << "must be shown even if the battle pays nothing yet";
}

TEST_F(Rooms, PaysTheWinnerOnce) {
  constexpr int loadAccount = 1, game = 13;
  const auto battle = [&](Player& player) {
    const std::string account = player.post(loadAccount, "0");
    return std::string(split(account, '|').at(7));
  };
  EXPECT_EQ(battle(*a) + battle(*b), "00");
  for (Player* player : {a.get(), b.get()}) {
    auto account = world->accounts.load(player->id).value();
    account[server::Number::tutorialindex] = 9;
    account[server::Number::trophy] = 50;
    world->accounts.save(account);
  }
  begin(1);
  EXPECT_EQ(battle(*a), "A#B#1#1#1");
  EXPECT_EQ(a->post(game, "checkReconnect,,,"), "13,True,105,A#B#1#1#1");
  play({{'A', "22,", "3.15*43,A,$", "="}});
  EXPECT_EQ(battle(*a), "0");
  EXPECT_EQ(a->post(game, "checkReconnect,,,"), "13,False,105");
  const std::string claim = "BattleReward,0#3,False,";  // both claim to have won
  const auto header = [](const std::string& answer) { return answer.substr(0, answer.find('|')); };
  EXPECT_EQ(header(a->post(game, claim)), "13,True,5,-15,20,0,0,0,0,0,0,0,0,1,-15");
  EXPECT_EQ(header(b->post(game, claim)), "13,True,5,30,100,0,0,0,0,0,0,0,1,0,30");
  EXPECT_EQ(header(b->post(game, claim)), "13,False,5");

  begin(2);
  for (Player* player : {a.get(), b.get()})
    for (const char* summon : {"3,7", "3,8"}) player->send(summon);
  clearStages(4);
  a->disconnect(Channel::battle);
  wait(9);
  b->send("21,3|10|1|1|0");  // A's castle is destroyed while A is away
  EXPECT_EQ(header(b->post(game, "BattleRewardCard,9,True#2#A,")), "13,True,35,5,0");
  a->post(game, "getTempBattleReward,,,");  // back in the lobby
  EXPECT_EQ(world->accounts.load("A").value()[server::Number::card], 5);
}

TEST_F(Rooms, LosingCoopAtOnceCountsAsANoShow) {
  const std::string search = "18,5|1500|1200|0";
  const auto tickets = [&] { return world->accounts.load("A").value()[server::Number::coop_enter]; };
  const int64_t before = tickets();
  for (int battle = 0; battle < 3; ++battle) {
    begin(2);
    wait(2);
    b->send("21,1|10|1|1|1");
    EXPECT_TRUE(a->receive().ends_with("4,,2|2$")) << "the battle must be over";
    const std::string answer = a->post(13, "BattleRewardCard,1,True#2#B,");
    EXPECT_TRUE(answer.starts_with("13,True,35,0,0") && answer.find("SVR_TEXT_COOPSHORT") != answer.npos) << answer;
    b->post(13, "getTempBattleReward,,,");
    EXPECT_EQ(tickets(), before);
  }
  EXPECT_EQ(b->send(search, Channel::match), "0*54,,2,5000$ 0*105,,$")
      << "B must be matched only with computer players from now on";
  EXPECT_EQ(a->send(search, Channel::match), "0*54,,2,5000$");
  EXPECT_EQ(b->send("1,5|1500|1200|0", Channel::match), "0*54,,1,5000$") << "must not affect duels";
}

TEST_F(Rooms, IdleCoopPlayersArePaidLess) {
  begin(2);
  a->send("3,7");
  for (int tile = 0; tile < 3; ++tile) b->send(formatText("3,{0}", tile));
  clearStages(7);
  b->send("21,3|10|1|1|1");
  const auto account = [&](const std::string& player) { return world->accounts.load(player).value(); };
  const int64_t tickets = account("A")[server::Number::coop_enter];
  EXPECT_TRUE(a->post(13, "BattleRewardCard,8,True#2#B,").starts_with("13,True,35,0,0"));
  EXPECT_EQ(account("A")[server::Number::coop_enter], tickets);
  EXPECT_TRUE(b->post(13, "BattleRewardCard,8,True#2#A,").starts_with("13,True,35,8,0"));
}

TEST_F(Rooms, PaysMissedDuelsInOrder) {
  auto account = world->accounts.load("A").value();
  account[server::Number::tutorialindex] = 9;
  account[server::Number::trophy] = 500;
  world->accounts.save(account);
  using enum server::Ending;
  int64_t began = 0;
  for (const auto ending : {lost, lost, lost, won}) world->saveOutcome("A", {server::Fight::duel, ending, 3, "B", ++began});
  a->post(13, "BattleReward,0#3,False,");
  EXPECT_EQ(world->accounts.load("A").value()[server::Number::trophy], 500 - 3 * 15 + 30);
}

TEST_F(Rooms, SendingTooMuchLosesTheDuel) {
  begin(1);
  // Uses up the limit for the chat, which must not affect the battle.
  while (world->allows(Channel::chat, "A", std::string(1000, 'x'))) continue;
  const auto allows = [&](int messages, size_t bytes) {
    while (messages > 0 && world->allows(Channel::battle, "A", std::string(bytes, 'x'))) --messages;
    return messages == 0;
  };
  EXPECT_TRUE(allows(500, 100)) << "messages may arrive together after a network failure";
  for (int second = 0; second < 60; ++second, wait(1)) ASSERT_TRUE(allows(50, 70)) << "many mines cause many messages";
  EXPECT_TRUE(allows(20, 5000));
  EXPECT_EQ(b->receive(), "");
  EXPECT_FALSE(allows(20, 5000));
  EXPECT_TRUE(b->receive().ends_with("43,A,$"));
}

// For each reconnect, the other player's game must send a snapshot.
TEST_F(Rooms, RequestedSnapshotsDoNotCountTowardsTheRateLimit) {
  begin(1);
  int reconnects = 0;
  for (a->send("46,"); !a->send("16," + setUp).starts_with("0*33,,3$"); a->send("46,")) {
    ASSERT_TRUE(world->allows(Channel::battle, "B", "13," + std::string(6000, 'x')));
    wait(2.5);  // B has a slow connection
    b->send(snapshot);
    a->send("12,0");
    a->send("15,");
    ASSERT_LE(++reconnects, 60) << "must not delay the battle forever";
  }
  EXPECT_GT(reconnects, 10);
  EXPECT_TRUE(b->connected(Channel::battle)) << "must not use up B's own limits";
}

TEST_F(Rooms, LimitsRewardsForQuickVictories) {
  auto account = world->accounts.load("A").value();
  account[server::Number::tutorialindex] = 9;
  world->accounts.save(account);
  const auto trophiesOfVictory = [&](int secondsFought) {
    const auto trophies = [&] { return world->accounts.load("A").value()[server::Number::trophy]; };
    const int64_t before = trophies();
    begin(1);
    for (int second = 0; second < secondsFought; ++second, wait(1))
      for (Player* player : {a.get(), b.get()}) player->send("51,");
    b->send("22,");
    a->post(13, "BattleReward,0#3,False,");
    b->post(13, "BattleReward,1#3,False,");
    return trophies() - before;
  };
  const auto goldOfLoser = [&] { return world->accounts.load("B").value()[server::Number::money]; };
  for (int gift = 0; gift < 10; ++gift) EXPECT_GT(trophiesOfVictory(0), 0);
  world->match = server::Match();  // A has beaten B too often to be matched again
  const int64_t gold = goldOfLoser();
  EXPECT_GT(gold, 0);
  EXPECT_EQ(trophiesOfVictory(25), 0);
  EXPECT_EQ(goldOfLoser(), gold) << "the player who gives up must not earn gold either";
  EXPECT_GT(trophiesOfVictory(40), 0) << "a longer fight must always be paid";
}

// Two phones could otherwise earn gold by starting duels and dropping out of them at once.
TEST_F(Rooms, PaysOnlyTenDuelsADayThatBothPlayersLeaveAtOnce) {
  const auto goldOfLeavingAtOnce = [&] {
    const auto gold = [&] { return world->accounts.load("A").value()[server::Number::money]; };
    const int64_t before = gold();
    begin(1);
    for (Player* player : {a.get(), b.get()}) player->disconnect(Channel::battle);
    wait(62);
    for (Player* player : {a.get(), b.get()}) player->connect(Channel::battle);
    a->post(13, "BattleReward,0#3,False,");
    return gold() - before;
  };
  for (int duel = 0; duel < 10; ++duel) EXPECT_GT(goldOfLeavingAtOnce(), 0) << duel;
  EXPECT_EQ(goldOfLeavingAtOnce(), 0);
}

// Otherwise a second phone that always loses, in whatever way, would soon bring its owner everything.
TEST_F(Rooms, SearchesStopMatchingTwoPlayersAfterTenVictoriesOfOneOverTheOther) {
  const auto endDuel = [&](Player& loser) {
    begin(1);
    const std::string end = loser.send("22,");
    for (Player* player : {a.get(), b.get()}) player->post(13, "BattleReward,0#3,False,");
    return end.find("SVR_TEXT_DUELLEDENOUGH") != std::string::npos;
  };
  const auto matches = [&] {
    for (Player* player : {a.get(), b.get()}) player->send("1,5|1500|1200|0", Channel::match);
    const auto room = world->roomOf("A");
    return room && room->awaitsPlayers();
  };
  for (int duel = 0; duel < 9; ++duel) EXPECT_FALSE(endDuel(*b) || endDuel(*a)) << duel;
  EXPECT_TRUE(endDuel(*b)) << "both players must learn why they no longer meet";
  EXPECT_FALSE(matches());
  wait(double(midnightAfter(time) - time) / 1000);
  EXPECT_TRUE(matches());
}

TEST_F(Rooms, LimitsTheRateOfMines) {
  begin(1);
  for (int mine = 0; mine < 2000; ++mine) a->send("40,Mine_lv01#True`5`False`5`1`0`0`9`500`0`0`0`0`0`None`");
  const std::string received = b->receive();
  EXPECT_TRUE(received.ends_with("None`,500$")) << received.substr(received.size() - 20);
}

TEST_F(Rooms, LimitsTheRateOfSkills) {
  begin(1);
  for (int shot = 0; shot < 100; ++shot) a->send("7,2");
  EXPECT_EQ(std::ranges::count(b->receive(), '$'), 10);
}

TEST_F(Rooms, OffersAComputerOpponentAfterATimeout) {
  a->send("18,5|1500|1200|0", Channel::match);
  b->send("1,5|1500|1200|0", Channel::match);  // the two players search for different modes
  wait(4.9);
  EXPECT_EQ(a->receive() + b->receive(), "");
  wait(0.2);
  EXPECT_EQ(a->receive(), "0*105,,$");
  EXPECT_EQ(b->receive(), "0*104,,$");

  a->send("1,5|1500|1200|0", Channel::match);
  a->send("8,", Channel::match);
  b->send("1,5|1500|1200|0", Channel::match);
  EXPECT_EQ(a->receive(), "") << "must not match A, who has cancelled the search";
  a->send("1,5|1500|1200|0", Channel::match);
  b->send("37,1|1|A");
  wait(21);
  EXPECT_EQ(b->receive(), "0*104,,$") << "must offer a computer opponent, as A has never entered the room";

  a->send("1,5|1500|1200|0", Channel::match);
  b->send("1,5|1500|1200|0", Channel::match);
  a->receive(), b->receive();
  a->send("8,", Channel::match);  // cancels at the last moment
  EXPECT_EQ(b->receive(), "0*104,,$") << "must tell B, who is entering the battle";
  a->send("1,5|1500|1200|0", Channel::match);
  b->send("1,5|1500|1200|0", Channel::match);
  a->send("8,", Channel::match);
  b->send("1,5|1500|1200|0", Channel::match);
  b->receive();
  for (int twice = 0; twice < 2; ++twice) {
    EXPECT_EQ(a->send("1,5|1500|1200|0", Channel::match), "0*54,,1,5000$ 0*104,,$")
        << "must give A a computer opponent after cancelling too often";
    EXPECT_EQ(b->receive(), "");
    wait(1700);
    b->receive();
  }
}

TEST_F(Rooms, WaitsLongerForAPartnerIfPlayersAreInTheLobby) {
  const std::string search = "18,5|1500|1200|0", longer = "0*54,,2,20000$", computer = "0*105,,$";
  const auto reportState = [](Player& player, int state) { player.send(formatText("113,{0}", state), Channel::chat); };
  reportState(*a, 3);
  reportState(*b, 0);
  EXPECT_EQ(a->send(search, Channel::match), longer);
  wait(12);
  EXPECT_EQ(a->send(search, Channel::match), longer) << "a repeated search must not start the time again";
  wait(7.9);
  EXPECT_EQ(a->receive(), "");
  wait(0.2);
  EXPECT_EQ(a->receive(), computer);
  wait(4);
  a->connect(Channel::match);
  a->send(search, Channel::match);
  wait(0.1);
  EXPECT_TRUE(a->receive().ends_with(computer)) << "the answer went to a dead connection and must be repeated";

  a->send(search, Channel::match);
  wait(6);
  EXPECT_EQ(a->receive(), "");
  reportState(*b, 1);
  wait(0.1);
  EXPECT_EQ(a->receive(), computer) << "must stop waiting when no other player is left in the lobby";
  reportState(*b, 0);
  EXPECT_EQ(a->send("1,5|1500|1200|0", Channel::match), "0*54,,1,5000$") << "duels must not wait longer";
  wait(601);
  a->receive();
  EXPECT_EQ(a->send(search, Channel::match), "0*54,,2,5000$") << "a player who idles in the lobby must not count";
}

// A modified game could make one opponent after the other wait.
TEST_F(Rooms, SendingNoDiceCountsAsANoShow) {
  const std::string search = "1,5|1500|1200|0";
  for (int battle = 0; battle < 3; ++battle) {
    for (Player* player : {a.get(), b.get()}) player->send(search, Channel::match);
    for (Player* player : {a.get(), b.get()}) player->send(formatText("37,1|{0}|the other", world->roomOf(a->id)->number));
    b->send("2," + setUp);
    wait(21);
    for (Player* player : {a.get(), b.get()})
      EXPECT_TRUE(player->receive().ends_with("0*104,,$")) << "both must get a computer opponent";
  }
  EXPECT_EQ(a->send(search, Channel::match), "0*54,,1,5000$ 0*104,,$");
  EXPECT_EQ(b->send(search, Channel::match), "0*54,,1,5000$");
}

// A game is asked for its dice only after both players have entered the room.
TEST_F(Rooms, SendingDiceTooEarlyBlamesNobodyElse) {
  const std::string search = "1,5|1500|1200|0";
  for (int battle = 0; battle < 3; ++battle) {
    for (Player* player : {a.get(), b.get()}) player->send(search, Channel::match);
    a->send(formatText("37,1|{0}|B", world->roomOf("A")->number));
    b->send("2," + setUp);
    wait(21);
    for (Player* player : {a.get(), b.get()}) player->receive();
  }
  EXPECT_EQ(a->send(search, Channel::match), "0*54,,1,5000$");
  EXPECT_EQ(b->send(search, Channel::match), "0*54,,1,5000$ 0*104,,$");
}

// When a phone changes its network, the old connection seems to be alive but is dead.
TEST_F(Rooms, RepeatsTheCallToABattleAfterAReconnect) {
  const std::string search = "1,5|1500|1200|0", call = "0*52,1,1|A|1|B$";
  a->send(search, Channel::match);
  b->send(search, Channel::match);
  EXPECT_EQ(a->receive(), call);
  a->connect(Channel::match);
  EXPECT_EQ(a->receive(), call);
  EXPECT_EQ(a->send(search, Channel::match), "0*54,,1,5000$ " + call);
  const std::string question = "0*10,,1|1$";  // asks for the players' decks
  a->send("37,1|1|B");
  b->receive();
  EXPECT_EQ(b->send("37,1|1|A"), question);
  EXPECT_EQ(a->receive(), question);
  a->connect(Channel::match);
  EXPECT_EQ(a->receive(), call) << "must repeat the call, as the question may have gone to the dead connection";
  EXPECT_EQ(a->send("37,1|1|B"), question);
  EXPECT_EQ(b->receive(), "");
  a->send("2," + setUp);
  a->connect(Channel::match);
  EXPECT_EQ(a->receive(), "") << "must repeat nothing that has been confirmed";
}

// A game in the background closes its chat connection, but its other connections seem to be alive.
TEST_F(Rooms, DoesNotMatchPlayersWithAGameInTheBackground) {
  const std::string computer = "0*104,,$";
  a->send("1,5|1500|1200|0", Channel::match);
  a->disconnect(Channel::chat);
  b->send("1,5|1500|1200|0", Channel::match);
  wait(5.1);
  EXPECT_EQ(b->receive(), computer);
  EXPECT_EQ(a->receive(), computer) << "must send this to A, too, who reads it after returning to the game";

  a->connect(Channel::chat);
  const std::string number = a->send("24,1", Channel::match).substr(6, 4);
  a->disconnect(Channel::chat);
  const std::string away = "0*47,,0|main||GM_BELL|SVR_TEXT_OWNERAWAY|$";
  EXPECT_EQ(b->send("26," + number, Channel::match), away);
  wait(61);
  EXPECT_EQ(b->receive(), "0*47,,0|main||GM_BELL|GM_TEXT_REJECT|$");
  EXPECT_EQ(b->send("26," + number, Channel::match), away) << "the room must stay open";
  b->disconnect(Channel::chat);
  a->connect(Channel::chat);
  wait(61);
  EXPECT_EQ(a->receive(), "") << "must not start while B is away";
  b->connect(Channel::chat);
  wait(0.2);
  EXPECT_TRUE(a->receive().ends_with("52,1,1|A|1|B$"));

  a->disconnect(Channel::chat);  // A leaves before the call arrives
  b->send("37,1|1|A");
  wait(5.2);
  EXPECT_TRUE(a->receive().ends_with("0*48,,$47,,0|main||GM_BELL|GM_TEXT_REJECT|$")) << "A must be told that it is too late";
}

TEST_F(Rooms, TellsAWaitingGuestThatTheRoomHasClosed) {
  const std::string away = "0*47,,0|main||GM_BELL|SVR_TEXT_OWNERAWAY|$", over = "0*47,,0|main||GM_BELL|GM_TEXT_REJECT|$";
  const auto visit = [&](int after) {
    const std::string number = a->send("24,1", Channel::match).substr(6, 4);
    a->disconnect(Channel::chat);
    a->disconnect(Channel::match);
    wait(after);
    EXPECT_EQ(b->send("26," + number, Channel::match), away);
  };
  visit(580);
  wait(21);
  EXPECT_EQ(b->receive(), over) << "must tell the guest when the owner has been away for too long";
  a->connect(Channel::match);
  visit(10);
  a->connect(Channel::match);
  a->send("25,", Channel::match);
  EXPECT_EQ(b->receive(), over) << "must tell the guest when the owner closes the room";
  visit(10);
  world->signIn(a->id, "", "phone.2");
  EXPECT_EQ(b->receive(), over) << "must tell the guest when the owner's game has restarted";
}

TEST_F(Rooms, WaitingForASleepingPhoneDoesNotCountAsANoShow) {
  const std::string search = "1,5|1500|1200|0";
  for (int battle = 0; battle < 3; ++battle) {
    a->connect(Channel::chat);
    a->send(search, Channel::match);
    b->send(search, Channel::match);
    a->disconnect(Channel::chat);
    wait(5.2);
    a->receive();
    EXPECT_TRUE(b->receive().ends_with("0*104,,$"));
  }
  EXPECT_EQ(b->send(search, Channel::match), "0*54,,1,5000$");
}

TEST_F(Rooms, MatchesOpponentsOfSimilarStrength) {
  const auto isMatched = [&](int mode, int power, int otherPower) {
    for (const auto& [player, itsPower] : {std::pair{a.get(), power}, {b.get(), otherPower}}) {
      auto account = world->accounts.load(player->id).value();
      account[server::Number::highCombatPower] = itsPower;
      world->accounts.save(account);
      player->send(mode == 1 ? "1,5|1500|1200|0" : "18,5|1500|1200|0", Channel::match);
    }
    const bool found = !a->receive().empty();
    for (Player* player : {a.get(), b.get()}) player->send("8,", Channel::match);
    return found;
  };
  EXPECT_TRUE(isMatched(1, 1000, 1450));
  EXPECT_FALSE(isMatched(1, 1000, 1451));
  EXPECT_TRUE(isMatched(1, 1450, 1000));
  EXPECT_FALSE(isMatched(1, 1451, 1000));
  EXPECT_TRUE(isMatched(2, 100, 5000)) << "co-op partners may differ in strength";
}

TEST_F(Rooms, FriendsJoinARoomByItsNumber) {
  const std::string answer = a->send("24,1", Channel::match), number = answer.substr(6, 4);
  EXPECT_EQ(answer, "0*45,," + number + "$");
  EXPECT_EQ(b->send("26,999", Channel::match), "0*47,,0|main||GM_BELL|SVR_TEXT_NOROOM|$");
  EXPECT_EQ(b->send("26," + number, Channel::match), "0*65,,$52,1,1|A|1|B$");
  EXPECT_EQ(a->receive(), "0*49,2,," + number + "$ 0*65,,$52,1,1|A|1|B$");
  const std::string other = a->send("24,2", Channel::match).substr(6, 4);
  a->disconnect(Channel::match);  // switches to another app to send the number to a friend
  wait(50);
  EXPECT_EQ(b->receive(), "0*48,,$47,,0|main||GM_BELL|GM_TEXT_REJECT|$")
      << "must end the first room, as A never entered its battle";
  EXPECT_EQ(b->send("26," + other, Channel::match), "0*47,,0|main||GM_BELL|SVR_TEXT_OWNERAWAY|$")
      << "the room must wait for its owner";
  a->connect(Channel::match);
  wait(0.2);
  EXPECT_EQ(a->receive(), "0*49,2,," + other + "$ 0*52,2,1|A|2|B$");
  EXPECT_EQ(b->receive(), "0*52,2,1|A|2|B$");

  wait(21);  // nobody has entered that battle
  a->receive(), b->receive();
  const std::string late = a->send("24,2", Channel::match).substr(6, 4);
  a->disconnect(Channel::match);
  b->send("26," + late, Channel::match);
  b->send("1,5|1500|1200|0", Channel::match);  // gives up, and searches for another opponent
  a->connect(Channel::match);
  wait(0.2);
  EXPECT_EQ(a->receive() + b->receive(), "");

  const auto decline = [](Player& who, const std::string& number) { return who.send("35," + number, Channel::match); };
  EXPECT_EQ(decline(*b, a->send("31,2|C", Channel::match).substr(6, 4)), "");
  EXPECT_EQ(a->receive(), "") << "B must not be able to decline an invitation for C";
  EXPECT_EQ(decline(*b, a->send("31,2|B", Channel::match).substr(6, 4)), "");
  EXPECT_EQ(a->receive(), "0*48,,$") << "A must be told that B declined";
  a->disconnect(Channel::match);
  EXPECT_EQ(a->send("24,1", Channel::chat), "") << "must not open a room without a match connection";
}

// The server must announce a friendly duel before it opens. Otherwise a game that restarts and reconnects would count it.
TEST_F(Rooms, AnnouncesAFriendlyDuelBeforeItOpens) {
  b->send("26," + a->send("24,1", Channel::match).substr(6, 4), Channel::match);
  a->send("37,1|1|B"), b->send("37,1|1|A");
  for (const auto& player : {a.get(), b.get()}) player->send("2," + setUp);
  EXPECT_NE(a->receive().find("0*65,,$1,,0$"), std::string::npos);
  a->send("22,");
  EXPECT_FALSE(world->hasUnpaidOutcome("A") || world->hasUnpaidOutcome("B"))
      << "giving up a friendly duel must not pay anything";
}

TEST_F(Rooms, LimitsGuessesOfRoomNumbers) {
  const std::string number = a->send("24,1", Channel::match).substr(6, 4);
  for (int guess = 1; guess <= 5; ++guess)
    EXPECT_EQ(b->send("26," + std::to_string(guess), Channel::match), "0*47,,0|main||GM_BELL|SVR_TEXT_NOROOM|$");
  EXPECT_EQ(b->send("26," + number, Channel::match), "0*47,,0|main||GM_BELL|SVR_TEXT_ROOMPAUSE|$");
  wait(61);
  EXPECT_EQ(b->send("26," + number, Channel::match), "0*65,,$52,1,1|A|1|B$");
  EXPECT_EQ(b->send("26," + number, Channel::match), "") << "a double tap must have no effect";
}

TEST_F(Rooms, RejectsDuplicateDice) {
  for (const auto& player : {a.get(), b.get()}) player->send("1,5|1500|1200|0", Channel::match);
  a->send("37,1|1|B"), b->send("37,1|1|A");
  a->receive(), b->receive();
  EXPECT_EQ(a->send("2,1|1|1|1" + setUp.substr(7)) + b->send("2," + setUp), "");
  EXPECT_NE(a->send("2," + setUp), "");
}

TEST_F(Rooms, IgnoresInvalidMessages) {
  begin(1);
  for (const char* command : {"",           ",",           "x,1",     "3,15",         "3,-1",         "3,",
                              "5,1|99|2|3", "5,1|2|9|3",   "5,1|2|3", "5,2|1|2|2",    "6,5|2",        "7,9",
                              "11,-5",      "11,99999999", "11,5|0",  "4,a|10|0|1|1", "4,7|10|0|1|7", "40,x",
                              "41,9|Boom",  "49,1|maybe",  "50,1|2",  "42,1*2",       "42,1*1e30*0",  "42,1*nan*0",
                              "43,1",       "13,@@@@",     "15,",     "47,",          "2,1|2",        "37,1|1|B",
                              "23,",        "44,",         "39,2",    "12,0",         "20,$",         "53,a$4;2|1",
                              "999,"})
    EXPECT_EQ(a->send(command) + b->receive(), "") << command;
  EXPECT_EQ(a->send("3,7"), "3.15*3,A,1|20|1$3,A,2|90|1$7,A,1$2,A,7|?|1|?$") << "the battle must continue";
}
