#include "kz_connector.h"

#include "account_load.h"
#include "central_manager.h"
#include "core/signed_in.h"
#include "engine/format.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "engine/state.h"
#include "envelope_generated.h"
#include "network_manager.h"
#include "ui/screens.h"

namespace KzNetworkHelper {
namespace {
PerRun<std::array<std::string, ports.size()>> addresses;

using GameManager::AccountPart;
const GameManager::AccountParts parts{{AccountPart::chatServer, SetChatServerIP},
                                      {AccountPart::matchServer, SetMatchServerIP},
                                      {AccountPart::battleServer, SetBattleServerIP}};
}  // namespace

std::string ip(int channel) { return addresses->at(size_t(channel)); }
void SetBattleServerIP(std::string_view ip) { (*addresses)[battle] = ip; }
void SetMatchServerIP(std::string_view ip) { (*addresses)[match] = ip; }
void SetChatServerIP(std::string_view ip) {
  if (!ip.empty()) (*addresses)[chat] = ip;
}

}  // namespace KzNetworkHelper

namespace {

using ProtocolCS::MessageType;

// Logs an error from the server. Returns true if the server doesn't know the player.
bool readError(const std::string& payload) {
  flatbuffers::Verifier verifier(reinterpret_cast<const uint8_t*>(payload.data()), payload.size());
  if (!verifier.VerifyBuffer<ProtocolCS::ErrorMsg>(nullptr)) return false;
  const auto error = flatbuffers::GetRoot<ProtocolCS::ErrorMsg>(payload.data())->Result();
  logs::warning(std::string("ErrorResult:") + ProtocolCS::EnumNameE_ErrorResult(error));
  return error == ProtocolCS::E_ErrorResult::INVAILD_USERID;
}

std::string hex(std::string_view bytes) {
  std::string text;
  for (const unsigned char byte : bytes)
    for (const int digit : {byte >> 4, byte & 15}) text += "0123456789ABCDEF"[digit];
  return text;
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
  connection_.onError = [this](const std::error_code& error) { lost(error); };
  connection_.onClosed = [this] { lost({}); };
}

// A link-local address ends with a network interface, such as "%eth0". Its name differs on each machine, so use our own.
void KzConnector::Connect() {
  const std::string& server = NetworkManager::regionServer();
  const std::string interface = http::interfaceOf(server);
  std::string ip = KzNetworkHelper::ip(channel_);
  if (const size_t interfaceStart = ip.find('%'); interfaceStart != ip.npos && !interface.empty())
    ip.replace(interfaceStart + 1, ip.npos, interface);
  connection_.connect(ip, KzNetworkHelper::ports[size_t(channel_)], http::certificateHost(server));
}

void KzConnector::SendMsg(std::string frame) { connection_.send(std::move(frame)); }

void KzConnector::lost(const std::error_code& error) {
  if (channel_ == KzNetworkHelper::battle && onBattleLost) onBattleLost(error);
}

void KzConnector::receive(std::string_view bytes) {
  const size_t skipped = frames_.skipped();
  frames_.add(bytes);
  bool isUnknownPlayer = false;
  while (const auto frame = frames_.next()) {
    if (frame->command == uint16_t(MessageType::ErrorMsg)) isUnknownPlayer |= readError(frame->payload);
    for (std::string& text : texts_.read(*frame)) GameManager::packetqueue->push_back(std::move(text));
  }
  if (isUnknownPlayer && channel_ != KzNetworkHelper::battle) {  // the server has restarted: the account brings its new key
    DisConnect();
    ProcessButton::inBattle() ? NetworkManager::markAccountOutdated() : NetworkManager::SendGetUserData();
  }
  constexpr size_t maxQueued = 10'000;  // a correct server never sends so many texts at once
  if (GameManager::packetqueue->size() > maxQueued) {
    DisConnect();
    lost(std::make_error_code(std::errc::no_buffer_space));
  }
  constexpr size_t maxReported = 64;  // the number of bytes in the report
  if (const size_t garbage = frames_.skipped() - skipped)
    NetworkManager::SendServerlog(
        formatText("[TCPNetworkError] ProcessMessage Error {0}\nrecive Bit : {1}\n{2} bytes were no frame", FileManager::id,
                   hex(bytes.substr(0, maxReported)), garbage));
}
