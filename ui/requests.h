// What features send to the servers. Nothing is answered to the caller: answers arrive as records and messages.
#pragma once
#include "engine/node.h"
#include "wire/vocabulary.h"

namespace ProcessButton {

using wire::PACKETTYPE;
using wire::Totalpacket_type;
using wire::Totalpacket_type_battle;

void sendtotalpacket(Totalpacket_type type, const std::string& value, const std::string& value2, bool PlayButtonSound,
                     bool bShowIndicator);
void sendtotalpacket3(Totalpacket_type type, const std::string& value, const std::string& value2, const std::string& value3,
                      bool PlayButtonSound, bool bShowIndicator);
void sendtotalpacket4(Totalpacket_type type, const std::string& value, const std::string& value2, const std::string& value3,
                      const std::string& value4, bool PlayButtonSound, bool bShowIndicator);
void sendtotalpacketobj3(Node object, Totalpacket_type type, const std::string& value, const std::string& value2,
                         const std::string& value3);  // and plays the object's effects
void sendpacket(PACKETTYPE type);
void sendpacketvalue(PACKETTYPE type, int value);
void sendpackettext(PACKETTYPE type, const std::string& data);

// On the battle (0), chat (1) or match (2) connection. Without one, as in local battles, nothing is sent.
void SendServerTCP(Totalpacket_type_battle type, const std::string& values, int isChat = 0);
template <class... Values>
void SendServerTCP(Totalpacket_type_battle type, int isChat, const std::string& first, const Values&... further) {
  SendServerTCP(type, (first + ... + ("|" + std::string(further))), isChat);
}

// After so much real time, as soon as the connection stands. One that came back too late gets a fresh start instead.
void DelaySendServerTCP(Totalpacket_type_battle type, const std::string& values, int isChat, float t);

void SendServerlog(const std::string& type, const std::string& text);  // diagnostics

// Who carries all that: set by the connections.
struct Connections {
  std::function<void(PACKETTYPE type, const std::string& data, bool bShowIndicator)> SendPacket;
  std::function<void(const std::string& text, int isChat)> SendServerTCP;
  std::function<void(const std::string& type, const std::string& text)> SendServerlog;
  std::function<bool(int isChat)> isConnected;
  std::function<void(int isChat)> reopen;
  std::function<void()> SetupLogout;  // to the title
};
inline Connections connections;

bool isConnected(int isChat);
void connect(int isChat);  // when it isn't

}  // namespace ProcessButton
