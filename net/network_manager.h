// Sends requests to the game server. These functions don't wait: answers arrive later, as records and headers
// (net/answers.h). Keys and signatures never appear in a log.
#pragma once
#include "engine/state.h"

namespace wire {
enum class PACKETTYPE;
enum class Totalpacket_type;
}  // namespace wire

namespace NetworkManager {

using wire::PACKETTYPE;

inline PerLogin<std::string> authKey;  // part of every request; never log or store it

// The game servers of the two regions, "https://...". The player's country decides which one the game uses.
inline std::string koreaServer, southEastAsiaServer;
const std::string& regionServer();

void SendPacket(PACKETTYPE type, const std::string& data, bool bShowIndicator);
void SendGetGameData();
void SendGetUserData();
void markAccountOutdated();   // reloads the account after this or the next answer, but not during a battle
void ignorePendingAnswers();  // for the way back to the title: requests still reach the server, but their answers are
                              // ignored
void SendPacketLoginServer(PACKETTYPE type, const std::string& data);  // for requests before the account is loaded

// Diagnostics. The second function also works before the sign-in.
void SendServerlog(const std::string& log);
void SendServerlog(const std::string& type, const std::string& log, const std::string& deviceid = "");
void sendTrace(const std::string& step);  // reports a step of the game's start

// Requests that the game repeats until they arrive, such as those that begin a battle or claim its reward. To add one:
//
//   const NetworkManager::MustArrive opponent{Totalpacket_type::FindAI};
struct MustArrive {
  MustArrive(std::initializer_list<wire::Totalpacket_type> requests, bool survivesRestart = false);
  MustArrive(std::initializer_list<PACKETTYPE> requests, bool survivesRestart = false);
};
// The same, but if the game closes before they arrive, its next start sends them.
struct SurvivesRestart : MustArrive {
  SurvivesRestart(std::initializer_list<wire::Totalpacket_type> requests) : MustArrive(requests, true) {}
  SurvivesRestart(std::initializer_list<PACKETTYPE> requests) : MustArrive(requests, true) {}
};

bool isPending(wire::Totalpacket_type type);  // sent, but not answered yet
bool isPending(PACKETTYPE type);

// Stores a request that the game will send later. If the game closes before that, its next start sends the request, provided
// that its type is SurvivesRestart. Sending the same request with SendPacket() replaces the stored one.
void planRequest(const std::string& data);
void sendPlanned();

void SetOnReceivePacket(PACKETTYPE type, std::function<void()> call);  // runs once, after the next answer of this type
void SetIndicator(bool show);  // counts calls: hides the indicator after as many calls with false as with true
bool isErrorOpen();            // true while an error box stops the game

// A command, "number,values", on the battle (0), chat (1) or match (2) connection.
void SendServerTCP(const std::string& command, int channel);
inline int64_t tcpPacketTime = 0;  // when the last command was sent; 0 after it was used to measure the delay

}  // namespace NetworkManager
