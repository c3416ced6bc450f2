// Sends requests to the servers. These functions return no answers: answers arrive later, as records and messages.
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

// Returns what the player has typed, without characters that separate values. Also removes spaces at both ends, because
// keyboards add one after a completed word.
std::string typedText(Node input);

//   sendtotalpacket(Totalpacket_type::AwakeDice, key, row);
//
// Until the answer arrives, a waiting sign is visible and the player can't tap.
void sendtotalpacket(Totalpacket_type type, const RequestValue& value = {}, const RequestValue& value2 = {},
                     const RequestValue& value3 = {}, const RequestValue& value4 = {});
std::string dataOf(Totalpacket_type type, const RequestValue& value, const RequestValue& value2, const RequestValue& value3,
                   const RequestValue& value4);  // the text of such a request
// These two show no waiting sign. Use them for requests that the player didn't cause.
void sendInBackground(Totalpacket_type type, const RequestValue& value = {}, const RequestValue& value2 = {});
void sendInBackground(PACKETTYPE type, const std::string& data);
// These three show the waiting sign.
void sendpacket(PACKETTYPE type);
void sendpacketvalue(PACKETTYPE type, int value);
void sendpackettext(PACKETTYPE type, const std::string& data);

// Sends on the battle (0), chat (1) or match (2) connection. Does nothing without a connection, as in local battles.
void SendServerTCP(Totalpacket_type_battle type, const std::string& values, int isChat = 0);
template <class... Values>
void SendServerTCP(Totalpacket_type_battle type, int isChat, const RequestValue& first, const Values&... further) {
  SendServerTCP(type, (std::string(first) + ... + ("|" + RequestValue(further))), isChat);
}

// Waits `t` seconds of real time, then sends as soon as there is a connection. Gives up after ten seconds without one, and
// shows a message if the player waits for the answer.
void DelaySendServerTCP(Totalpacket_type_battle type, const std::string& values, int isChat, float t);

void SendServerlog(const std::string& type, const std::string& text);  // diagnostics

// The functions that do the sending. net/ and startup/ set them.
struct Connections {
  std::function<void(PACKETTYPE type, const std::string& data, bool bShowIndicator)> SendPacket;
  std::function<void(const std::string& text, int isChat)> SendServerTCP;
  std::function<void(const std::string& type, const std::string& text)> SendServerlog;
  std::function<bool()> isAwaiting;
  std::function<bool(int isChat)> isConnected;
  std::function<void(int isChat)> reopen;
  std::function<void()> SetupLogout;  // returns to the title
};
inline Connections connections;

// Runs when a message of the player couldn't be sent. Windows that wait for its answer close then.
inline Actions onUnsent;

bool isAwaiting();  // true while the waiting sign is visible
bool isConnected(int isChat);
void connect(int isChat);  // does nothing if already connected

}  // namespace ProcessButton
