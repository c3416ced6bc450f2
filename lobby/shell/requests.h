// What features send to the servers. Nothing is answered to the caller: answers arrive as records and messages.
#pragma once
#include "engine/node.h"
#include "net/wire/vocabulary.h"

namespace ProcessButton {

using wire::PACKETTYPE;
using wire::Totalpacket_type;
using wire::Totalpacket_type_battle;

void sendtotalpacket(Totalpacket_type type, const std::string& value, const std::string& value2, bool PlayButtonSound,
                     bool bShowIndicator);
void sendtotalpacket3(Totalpacket_type type, const std::string& value, const std::string& value2,
                      const std::string& value3, bool PlayButtonSound, bool bShowIndicator);
void sendtotalpacket4(Totalpacket_type type, const std::string& value, const std::string& value2,
                      const std::string& value3, const std::string& value4, bool PlayButtonSound, bool bShowIndicator);
void sendpacket(PACKETTYPE type);
void sendpacketvalue(PACKETTYPE type, int value);

// On the battle (0), chat (1) or match (2) connection. Without one, as in local battles, nothing is sent.
void SendServerTCP(Totalpacket_type_battle type, const std::string& values, int isChat = 0);
template <class... Values>
void SendServerTCP(Totalpacket_type_battle type, int isChat, const std::string& first, const Values&... further) {
  SendServerTCP(type, (first + ... + ("|" + std::string(further))), isChat);
}

}  // namespace ProcessButton
