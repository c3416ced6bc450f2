#include "requests.h"

#include "core/signed_in.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/text_input.h"
#include "engine/touch.h"
#include "loaders.h"
#include "message_box.h"
#include "wire/battle_messages.h"
#include "wire/requests.h"
#include "wire/text.h"

namespace ProcessButton {
namespace {

void send(PACKETTYPE type, const std::string& data, bool bShowIndicator) {
  if (bShowIndicator) Touch::ignoreDoubleTap();
  if (connections.SendPacket) connections.SendPacket(type, data, bShowIndicator);
  else logs::errorOnce("there is no connection for requests");
}

}  // namespace

std::string typedText(Node input) {
  const auto field = input.get<TextInput>();
  return field ? std::string(trim(wire::plain(field->value()))) : "";
}

void sendtotalpacket(Totalpacket_type type, const RequestValue& value, const RequestValue& value2,
                     const RequestValue& value3, const RequestValue& value4) {
  send(PACKETTYPE::PT_Totalpacket, dataOf(type, value, value2, value3, value4), true);
}

std::string dataOf(Totalpacket_type type, const RequestValue& value, const RequestValue& value2, const RequestValue& value3,
                   const RequestValue& value4) {
  const std::string fourth = value4.empty() ? "" : "," + value4;
  return std::to_string(int(type)) + "," + value + "," + value2 + "," + value3 + fourth;
}

void sendInBackground(Totalpacket_type type, const RequestValue& value, const RequestValue& value2) {
  send(PACKETTYPE::PT_Totalpacket, std::to_string(int(type)) + "," + value + "," + value2 + ",", false);
}

void sendInBackground(PACKETTYPE type, const std::string& data) { send(type, data, false); }

void sendpacket(PACKETTYPE type) { send(type, "", true); }
void sendpacketvalue(PACKETTYPE type, int value) { send(type, std::to_string(value), true); }
void sendpackettext(PACKETTYPE type, const std::string& data) { send(type, data, true); }

void SendServerTCP(Totalpacket_type_battle type, const std::string& values, int isChat) {
  if (connections.SendServerTCP) connections.SendServerTCP(std::to_string(int(type)) + "," + values, isChat);
}

namespace {

// The game sends all other messages by itself, or can do without an answer: if it finds no opponent, the computer plays.
bool isPlayerWaitingFor(Totalpacket_type_battle type) {
  using enum Totalpacket_type_battle;
  constexpr std::array awaited{pt_CreateFriendRoom, pt_CreateFriendRoom_Chat, pt_JoinFriendRoom,
                               pt_SendFriendinvite, pt_EnterChatRoom,         pt_SendChat};
  return std::ranges::count(awaited, type) > 0;
}

void giveUp(Totalpacket_type_battle type, int isChat) {
  constexpr int battle = 0;  // this connection reconnects by itself, and may already be doing so
  if (isChat != battle) connections.reopen(isChat);
  if (isPlayerWaitingFor(type)) {
    onUnsent.run();
    MessageBox(TextManager::GetString("GM_BELL"), TextManager::GetString("TCP_TEXT_NOCONNECT"));
  }
  SendServerlog("TCPNetworkError",
                "[TCPNetworkError] noConnect Send Error " + FileManager::id + " " + std::to_string(isChat));
}

// Checks the connection in every tick, so that all messages are sent in order, such as a cancelled search and a new one.
Routine sendOnceConnected(Totalpacket_type_battle type, std::string values, int isChat, float t) {
  constexpr int timeout = 10 * Clock::ticksPerSecond;
  co_await RealSeconds(t);
  for (int ticks = 0; !connections.isConnected(isChat); ++ticks) {
    if (ticks == timeout) co_return giveUp(type, isChat);
    co_await NextTick();
  }
  SendServerTCP(type, values, isChat);
}

}  // namespace

void DelaySendServerTCP(Totalpacket_type_battle type, const std::string& values, int isChat, float t) {
  if (connections.isConnected) uiRoot().get<UIManager>()->start(sendOnceConnected(type, values, isChat, t));
}

bool isAwaiting() { return connections.isAwaiting && connections.isAwaiting(); }

bool isConnected(int isChat) { return connections.isConnected && connections.isConnected(isChat); }

void connect(int isChat) {
  if (connections.reopen && !isConnected(isChat)) connections.reopen(isChat);
}

void SendServerlog(const std::string& type, const std::string& text) {
  if (connections.SendServerlog) connections.SendServerlog(type, text);
}

}  // namespace ProcessButton
