// What features send to the servers. Nothing is answered to the caller: answers arrive as records and messages.
#pragma once
#include "engine/actions.h"
#include "engine/node.h"

namespace wire {
enum class PACKETTYPE;
enum class Totalpacket_type;
enum class Totalpacket_type_battle;
}  // namespace wire

namespace ProcessButton {

using wire::PACKETTYPE;
using wire::Totalpacket_type;
using wire::Totalpacket_type_battle;

// A value of a request: a text, a whole number or the number of an enumerator.
struct RequestValue : std::string {
  using std::string::string;
  RequestValue() = default;
  RequestValue(std::string text) : std::string(std::move(text)) {}
  RequestValue(std::string_view text) : std::string(text) {}
  template <class Number>
    requires std::integral<Number> || std::is_enum_v<Number>
  RequestValue(Number number) : std::string(std::to_string(int64_t(number))) {}
  RequestValue(bool) = delete;
};

// What the player has typed into a field, without the signs that part values from each other and the blank that
// keyboards add to a word which they have completed.
std::string typedText(Node input);

//   sendtotalpacket(Totalpacket_type::AwakeDice, key, row);
//
// Until the answer has come, a sign shows that something is under way, and the player can't tap.
void sendtotalpacket(Totalpacket_type type, const RequestValue& value = {}, const RequestValue& value2 = {},
                     const RequestValue& value3 = {}, const RequestValue& value4 = {});
std::string dataOf(Totalpacket_type type, const RequestValue& value, const RequestValue& value2, const RequestValue& value3,
                   const RequestValue& value4);  // as it is sent
// The same without the sign: for what the player didn't ask for.
void sendInBackground(Totalpacket_type type, const RequestValue& value = {}, const RequestValue& value2 = {});
void sendInBackground(PACKETTYPE type, const std::string& data);
void sendpacket(PACKETTYPE type);
void sendpacketvalue(PACKETTYPE type, int value);
void sendpackettext(PACKETTYPE type, const std::string& data);

// On the battle (0), chat (1) or match (2) connection. Without one, as in local battles, nothing is sent.
void SendServerTCP(Totalpacket_type_battle type, const std::string& values, int isChat = 0);
template <class... Values>
void SendServerTCP(Totalpacket_type_battle type, int isChat, const RequestValue& first, const Values&... further) {
  SendServerTCP(type, (std::string(first) + ... + ("|" + RequestValue(further))), isChat);
}

// After so much real time, as soon as the connection stands. After ten seconds without one the player is told.
void DelaySendServerTCP(Totalpacket_type_battle type, const std::string& values, int isChat, float t);

void SendServerlog(const std::string& type, const std::string& text);  // diagnostics

// Who carries all that: set by the connections.
struct Connections {
  std::function<void(PACKETTYPE type, const std::string& data, bool bShowIndicator)> SendPacket;
  std::function<void(const std::string& text, int isChat)> SendServerTCP;
  std::function<void(const std::string& type, const std::string& text)> SendServerlog;
  std::function<bool()> isAwaiting;
  std::function<bool(int isChat)> isConnected;
  std::function<void(int isChat)> reopen;
  std::function<void()> SetupLogout;  // to the title
};
inline Connections connections;

// A message of the player found no connection: windows that wait for its answer close.
inline Actions onUnsent;

bool isAwaiting();  // the sign stands on the screen: the player waits for an answer
bool isConnected(int isChat);
void connect(int isChat);  // when it isn't

}  // namespace ProcessButton
