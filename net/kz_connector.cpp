#include "kz_connector.h"

#include "battle/board/player.h"
#include "battle/enemies/monstergenerate.h"
#include "central_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "engine/loop.h"
#include "engine/state.h"
#include "envelope_generated.h"
#include "lobby/shell/message_box.h"
#include "lobby/shell/requests.h"
#include "network_manager.h"

namespace KzNetworkHelper {
namespace {
PerRun<std::array<std::string, ports.size()>> addresses;
}

std::string ip(int channel) { return addresses->at(size_t(channel)); }
void SetBattleServerIP(std::string_view ip) { (*addresses)[battle] = ip; }
void SetMatchServerIP(std::string_view ip) { (*addresses)[match] = ip; }
void SetChatServerIP(std::string_view ip) {
  if (!ip.empty()) (*addresses)[chat] = ip;
}

}  // namespace KzNetworkHelper

namespace {

using ProtocolCS::MessageType;

void showError(const std::string& payload) {
  flatbuffers::Verifier verifier(reinterpret_cast<const uint8_t*>(payload.data()), payload.size());
  if (!verifier.VerifyBuffer<ProtocolCS::ErrorMsg>(nullptr)) return;
  const auto error = flatbuffers::GetRoot<ProtocolCS::ErrorMsg>(payload.data())->Result();
  logs::warning(std::string("ErrorResult:") + ProtocolCS::EnumNameE_ErrorResult(error));
}

const bool pumps = (Loop::onTickStart(tcp::pump), true);

}  // namespace

KzConnector::KzConnector(int channel) : channel_(channel) {
  connection_.onConnected = [this] {
    frames_.clear();
    texts_ = {};
    if (onConnected) onConnected();
  };
  connection_.onData = [this](std::string_view bytes) { receive(bytes); };
  connection_.onError = [this](const std::error_code& error) { failed(error); };
}

void KzConnector::Connect() { connection_.connect(KzNetworkHelper::ip(channel_), KzNetworkHelper::ports[size_t(channel_)]); }

void KzConnector::SendMsg(std::string frame) { connection_.send(std::move(frame)); }

void KzConnector::receive(std::string_view bytes) {
  const size_t skipped = frames_.skipped();
  frames_.add(bytes);
  while (const auto frame = frames_.next()) {
    if (frame->command == uint16_t(MessageType::ErrorMsg)) showError(frame->payload);
    for (std::string& text : texts_.read(*frame)) GameManager::addqueue(std::move(text));
  }
  if (const size_t garbage = frames_.skipped() - skipped)
    NetworkManager::SendServerlog("[TCPNetworkError] ProcessMessage Error " + FileManager::id + "\n" + std::to_string(garbage) +
                                  " bytes were no frame");
}

// A live battle without its server: what the player did in it is told to the game server, and the way back is offered.
void KzConnector::failed(const std::error_code& error) {
  if (channel_ != KzNetworkHelper::battle || ProcessButton::isShowReconnectMessage) return;
  const auto battle = BattleMode::current;
  if (!battle || !battle->live() || battle->fieldStops()) return;
  std::string kinds, counts, damages;
  if (const auto monsters = monstergenerate::instance)
    for (const auto& [kind, count] : std::exchange(monsters->KillMonsterDict, {})) {
      kinds += kind + "#";
      counts += std::to_string(count) + "#";
    }
  if (!kinds.empty()) ProcessButton::sendtotalpacket(wire::Totalpacket_type::killmonster, kinds, counts, false, false);
  const auto me = battle->side(true);
  for (int64_t* damage : {&me->normalDamage, &me->criDamage, &me->runeDamage})
    damages += std::to_string(std::exchange(*damage, 0)) + "#";
  ProcessButton::sendtotalpacket(wire::Totalpacket_type::questClear, "47#48#49#", damages, false, true);
  if (error == std::errc::not_connected)
    NetworkManager::SendServerlog("[TCPNetworkError] CheckTCP IS DIE " + FileManager::id + " " + KzNetworkHelper::ip(channel_));
  ProcessButton::ShowReconnectMessageBox("TCP_TEXT_NETWORKERROR2", false, false);
}
