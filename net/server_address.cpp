#include "server_address.h"

#include "answers.h"
#include "central_manager.h"
#include "ui/requests.h"

namespace GameManager {
namespace {

using KzNetworkHelper::battle, KzNetworkHelper::chat, KzNetworkHelper::match;

struct Pending {
  bool asked = false;  // for the address
  RoutineRef connecting;
};
PerRun<std::array<Pending, KzNetworkHelper::ports.size()>> pending;

Routine connect(int channel) {
  constexpr int battleTry = 51, matchTry = 102;  // tenths of a second
  for (int waited = 0; !instance->connector(channel).isConnected(); ++waited) {
    if (waited % (channel == battle ? battleTry : matchTry) == 0) instance->reconnect(channel);
    co_await RealSeconds(0.1f);
  }
}

void ask(int channel, const std::string& serverNum) {
  pending->at(size_t(channel)).connecting.stop();
  pending->at(size_t(channel)).asked = true;
  ProcessButton::sendtotalpacket(wire::Totalpacket_type::getTCPIP, channel, serverNum);
}

void addressCame(int channel) {
  Pending& waiting = pending->at(size_t(channel));
  if (std::exchange(waiting.asked, false)) waiting.connecting = instance->start(connect(channel));
}

void SetTCPIP(const Record& record) {
  if (record.key == "0") {
    KzNetworkHelper::SetBattleServerIP(record.data);
    addressCame(battle);
  } else if (record.key == "1") {
    KzNetworkHelper::SetChatServerIP(record.data);
  } else if (record.key == "2") {
    KzNetworkHelper::SetMatchServerIP(record.data);
    addressCame(match);
  }
}

const Records records{{BT_::SetTCPIP, SetTCPIP}};

}  // namespace
}  // namespace GameManager

void ProcessButton::connectTCPServer(const std::string& serverNum) { GameManager::ask(KzNetworkHelper::battle, serverNum); }

void ProcessButton::connectTCPServer_Match() {
  if (!GameManager::instance->connector(KzNetworkHelper::match).isConnected()) GameManager::ask(KzNetworkHelper::match, "");
}
