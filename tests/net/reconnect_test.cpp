// Returning to a battle after a lost connection: the game server offers it, the battle server accepts or refuses.
#include "battle/modes_live/reconnect.h"

#include <asio.hpp>

#include "core/text_manager.h"
#include "engine/touch.h"
#include "net/answers.h"
#include "net/server_address.h"
#include "online.h"
#include "ui/message_box.h"
#include "ui/requests.h"

namespace {

struct Reconnect : Online {
  static void answer(const std::string& header) {
    ProcessButton::DestroymessageBoxpopup();
    GameManager::ReceiveDataHeader(header);
  }
  static std::string shown() {
    return ProcessButton::messageBoxpopup ? ProcessButton::messageBoxpopup.textOf("DescText") : "";
  }
  static void close() { ProcessButton::messageBoxpopup.find("BtnClose").get<TouchArea>()->click(); }
};

TEST_F(Reconnect, ServerOffersBattleAndCanRefuse) {
  ASSERT_TRUE(signIn());
  answer("13,False,105");
  EXPECT_EQ(shown(), TextManager::GetString("TCP_TEXT_NOCONNECT"));

  answer("13,True,105," + FileManager::id + "#peer#1#77#1");
  EXPECT_EQ(shown(), TextManager::GetString("TCP_TEXT_NETWORKERROR2"));
  close();
  EXPECT_EQ(*GameManager::currentBattleInfo, FileManager::id + "#peer#1#77#1");
  EXPECT_TRUE(*GameManager::isReturning);
  EXPECT_TRUE(runUntil(
      [&] {  // until the server reports that the room is gone
        std::this_thread::sleep_for(std::chrono::microseconds(200));
        return shown() == TextManager::GetString("SVR_TEXT_BATTLEOVER");
      },
      60));
}

// On a slow connection, an answer may take longer than the first timeout, so unanswered requests raise it. Closed
// connections don't.
TEST_F(Reconnect, UnansweredRequestsRaiseTimeout) {
  ASSERT_TRUE(signIn());
  int requests = 0;
  const auto send = std::exchange(ProcessButton::connections.SendServerTCP,
                                  [&](const std::string&, int channel) { requests += channel == KzNetworkHelper::battle; });
  const auto secondsUntilRequest = [&] {  // returns the seconds until the next request
    const int64_t start = Clock::steady();
    const auto hasAsked = [&, before = requests] {
      std::this_thread::sleep_for(std::chrono::microseconds(200));
      return requests > before;
    };
    EXPECT_TRUE(runUntil(hasAsked, 60));
    return (Clock::steady() - start) / 1000;
  };
  answer("13,True,105," + FileManager::id + "#peer#1#77#1");
  close();
  secondsUntilRequest();
  for (int cuts = 0; cuts < 4; ++cuts) {
    GameManager::instance->connector(KzNetworkHelper::battle).DisConnect();
    secondsUntilRequest();
  }
  EXPECT_LT(secondsUntilRequest(), 20);
  EXPECT_GE(secondsUntilRequest(), 12);
  GameManager::endReconnect();
  ProcessButton::connections.SendServerTCP = send;
}

TEST_F(Reconnect, SlowHandshakeIsRetriedRarely) {
  ASSERT_TRUE(signIn());
  const std::string address = server->address();
  server.reset();
  asio::io_context context;
  asio::ip::tcp::acceptor door(context, {asio::ip::make_address(address), KzNetworkHelper::ports[KzNetworkHelper::battle]});
  door.non_blocking(true);
  NetworkManager::koreaServer = "https://localhost:1";  // needs TLS, and this server never completes the handshake
  KzNetworkHelper::SetBattleServerIP(address);
  ProcessButton::connectTCPServer();
  std::vector<asio::ip::tcp::socket> begun;
  for (int tick = 0; tick < 25 * Clock::ticksPerSecond; ++tick) {
    Loop::tick();
    std::this_thread::sleep_for(std::chrono::microseconds(200));
    std::error_code none;
    if (auto socket = door.accept(none); !none) begun.push_back(std::move(socket));
  }
  EXPECT_EQ(begun.size(), 4u) << "must retry now and then";
  GameManager::instance->connector(KzNetworkHelper::battle).DisConnect();
  faults.clear();  // other requests fail, because this server doesn't answer them
}

TEST_F(Reconnect, ReturnsToTitleWithoutBattle) {
  ASSERT_TRUE(signIn());
  bool title = false;
  ProcessButton::connections.SetupLogout = [&] { title = true; };
  answer("13,True,105,");
  close();
  EXPECT_TRUE(title);
  EXPECT_FALSE(ProcessButton::messageBoxpopup);
  ProcessButton::connections.SetupLogout = {};
}

}  // namespace
