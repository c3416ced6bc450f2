// Connections to the battle, chat and match servers, and the messages that they bring.
#include "battle/base/battle_manager.h"
#include "lobby/social/chat_lines.h"
#include "net/messages.h"
#include "net/server_address.h"
#include "net/server_clock.h"
#include "online.h"
#include "ui/requests.h"
#include "wire/battle_messages.h"
#include "wire/envelope.h"

using namespace GameManager;
using KzNetworkHelper::chat, KzNetworkHelper::match;

namespace {

std::vector<std::string> received;
void recordMessage(const Message& message) {
  received.push_back(std::string(message.user) + "/" + std::string(message.data) + "/" + std::string(message.extra));
  if (message.data == "stop") dropRest();
}
const Messages messages{{BT_battle::updatepvpstate, recordMessage}};            // 8 in the texts below
const ScreenMessages screenMessages{{BT_battle::server_error, recordMessage}};  // 46
const MessagesAtOnce atOnce{{BT_battle::setBattleInfo, recordMessage}};         // 36
const MessagesOnlyAtOnce onlyAtOnce{{BT_battle::pongBattle, recordMessage}};    // 79

struct Texts : testing::Test {
  Ref<BattleManager> battle = create("BattleManager").add<BattleManager>();
  void TearDown() override { Loop::reset(); }
};

}  // namespace

TEST_F(Texts, MessagesRunImmediatelyOrWait) {
  const struct {
    const char *text, *now, *later;
  } cases[] = {{"0.5*79,u1,3|1$", "u1/3|1/", ""},
               {"1.25*8,u1,kill$79,u1,3$", "", "1.25:8,u1,kill$79,u1,3$"},
               {"1.25*79,u1,3$8,u1,kill$", "u1/3/", "1.25:8,u1,kill$"},
               {"2*79,u1,3$*8,u2,kill,x$", "u1/3/", "2:8,u2,kill,x$"},
               {"2*79,u1$79,u1,3,extra,more$", "u1/3/extra", ""},
               {"2*79,u1,stop$79,u1,3$*8,u2,kill$", "u1/stop/", ""},
               {"79,u1,3$", "", ""},
               {"1*", "", ""},
               {"1*$$8,,$", "", "1:$$8,,$"},
               {"1*90,nobody,handles$79,u1,3$", "u1/3/", ""},
               {"1*36,u1,1$8,u1,2$36,u1,3$", "u1/1/", "1:8,u1,2$36,u1,3$"},
               {"1*46,u1,1$8,u1,2$79,u1,3$36,u1,4$", "u1/1/u1/2/u1/4/", ""},
               {"1*8,u1,1$46,u1,2$", "", "1:8,u1,1$46,u1,2$"}};
  for (const auto& c : cases) {
    received.clear();
    battle->packetlist.clear();
    ParsePacket(c.text);
    std::string now, later;
    for (const std::string& line : received) now += line;
    for (const auto& packet : battle->packetlist) later += toText(packet.actiontime) + ":" + packet.packet;
    EXPECT_EQ(now, c.now) << c.text;
    EXPECT_EQ(later, c.later) << c.text;
  }
}

TEST_F(Texts, MalformedMessageEndsTextButNotReplay) {
  received.clear();
  EXPECT_THROW(ParsePacket("1*79,u1,1$x,u1,2$79,u1,3$"), std::runtime_error);
  EXPECT_EQ(received.size(), 1);
  const auto before = logs::setSink([](auto...) {});
  ReceiveDataTCP("8,u1,1$x,u1,2$79,u1,too late$200,u1,$8,u1,3$");
  logs::setSink(before);
  EXPECT_EQ(received.size(), 3);
}

TEST_F(Online, ChatAndMatchStayConnected) {
  ASSERT_TRUE(signIn());
  const auto connected = [] { return instance->connector(chat).isConnected() && instance->connector(match).isConnected(); };
  EXPECT_TRUE(runUntil(connected));
  EXPECT_FALSE(instance->connector(KzNetworkHelper::battle).isConnected());
  run(12);
  EXPECT_TRUE(runUntil([] { return (*pingcount)[chat] + (*pingcount)[match] <= 2; })) << "pings must be answered";

  Loop::setInBackground(true);
  run(1);
  EXPECT_FALSE(instance->connector(chat).isConnected())
      << "must close in the background, so that friends see the player as away";
  EXPECT_TRUE(instance->connector(match).isConnected());
  Loop::setInBackground(false);
  EXPECT_TRUE(runUntil(connected));

  const std::string address = server->address();
  restartServer();
  EXPECT_TRUE(runUntil([&] { return !connected(); }));
  EXPECT_TRUE(runUntil(connected, 20));
  int ticks = 0;
  const auto hasLineReturned = [&] {  // sends a line each second
    if (++ticks % 60 == 0)
      ProcessButton::SendServerTCP(wire::Totalpacket_type_battle::pt_SendChat, "1|0#1#Me#100#hello#2026-01-01 12:00:00",
                                   chat);
    return !ProcessButton::chatState->lines["1"].empty();
  };
  EXPECT_TRUE(runUntil(hasLineReturned, 20)) << "after a reconnect, the game must be in its chat room again";
  faults.clear();
}

TEST_F(Online, ConnectsOnceBattleServerAddressIsKnown) {
  ASSERT_TRUE(signIn());
  KzNetworkHelper::SetBattleServerIP("");
  ProcessButton::connectTCPServer("1");
  EXPECT_TRUE(runUntil([] { return instance->connector(KzNetworkHelper::battle).isConnected(); }));
}

TEST_F(Online, SynchronisesClockWithServer) {
  ASSERT_TRUE(signIn());
  Clock::setDeviceDate(Clock::deviceDate() - 90'000);
  instance->onBackground(false);  // returning to the game asks for the time at once
  EXPECT_TRUE(runUntil([] { return std::abs(DiffTime - 90) < 3; }));
}

TEST_F(Online, ManyTextsAreSpreadOverSeveralTicks) {
  ASSERT_TRUE(signIn());
  received.clear();
  for (int i = 0; i < 250; ++i) packetqueue->push_back("0*79,u1," + std::to_string(i) + "$");
  std::vector<size_t> counts;
  for (int i = 0; i < 3; ++i) {
    Loop::tick();
    counts.push_back(received.size());
  }
  EXPECT_EQ(counts, (std::vector<size_t>{100, 200, 250}));
}
