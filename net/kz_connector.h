// The connections to the battle, chat and match servers, and the servers' addresses.
#pragma once
#include "engine/tcp.h"
#include "wire/frame.h"
#include "wire/received_texts.h"

namespace KzNetworkHelper {

enum Channel { battle, chat, match };
constexpr std::array<int, 3> ports{9900, 9902, 9908};

std::string ip(int channel);  // an IP address; empty until it is known
void SetBattleServerIP(std::string_view ip);
void SetChatServerIP(std::string_view ip);  // an empty text keeps the old address
void SetMatchServerIP(std::string_view ip);

}  // namespace KzNetworkHelper

class KzConnector {
 public:
  explicit KzConnector(int channel);
  void Connect();  // does nothing while connected or connecting; reports no failure
  void DisConnect() { connection_.close(); }
  bool isConnected() const { return connection_.connected(); }
  void SendMsg(std::string frame);
  void receive(std::string_view bytes);  // the network can cut and join frames anywhere

  std::function<void()> onConnected;
  inline static void (*onBattleLost)(const std::error_code& error) = nullptr;  // called when the battle connection is lost

 private:
  void lost(const std::error_code& error);

  const int channel_;
  tcp::Connection connection_;
  wire::FrameReader frames_;
  wire::ReceivedTexts texts_;
};
