#include "server_address.h"

#include "answers.h"
#include "central_manager.h"
#include "engine/state.h"
#include "ui/requests.h"

namespace GameManager {
namespace {

using KzNetworkHelper::battle;

PerLogin<bool> isAddressPending;  // true while the game waits for the address
RoutineRef connecting;

Routine connect() {
  constexpr int firstTimeout = 25, maxTimeout = 100, retryInterval = 2;  // tenths of a second
  // Starts a new connection after some time, because the phone may have changed its network. Waits longer each time, in case
  // the network is slow.
  for (int timeout = firstTimeout;; timeout = std::min(2 * timeout, maxTimeout)) {
    instance->reconnect(battle);
    for (int waited = 1; waited <= timeout; ++waited) {
      co_await RealSeconds(0.1f);
      if (instance->connector(battle).isConnected()) co_return;
      if (waited % retryInterval == 0)
        instance->connector(battle).Connect();  // only has an effect if the last attempt failed
    }
  }
}

void SetTCPIP(const Record& record) {
  if (record.key == "0") {
    KzNetworkHelper::SetBattleServerIP(record.data);
    if (std::exchange(*isAddressPending, false)) connecting = instance->start(connect());
  } else if (record.key == "1") {
    KzNetworkHelper::SetChatServerIP(record.data);
  } else if (record.key == "2") {
    KzNetworkHelper::SetMatchServerIP(record.data);
  }
}

const Records records{{BT_::SetTCPIP, SetTCPIP}};

}  // namespace
}  // namespace GameManager

void ProcessButton::connectTCPServer(const std::string& serverNum) {
  GameManager::connecting.stop();
  *GameManager::isAddressPending = true;
  sendtotalpacket(Totalpacket_type::getTCPIP, KzNetworkHelper::battle, serverNum);
}

void ProcessButton::connectTCPServer() {
  *GameManager::isAddressPending = false;  // otherwise, a late answer would cut the new connection
  GameManager::connecting.stop();
  GameManager::connecting = GameManager::instance->start(GameManager::connect());
}
