// Requests to the game server. Their answers arrive as records and headers (net/answers.h). Nobody waits for one, and
// what signs a player in appears in no log.
#pragma once
#include "engine/state.h"

namespace wire {
enum class PACKETTYPE;
enum class Totalpacket_type;
}  // namespace wire

namespace NetworkManager {

using wire::PACKETTYPE;

inline PerLogin<std::string> authKey;  // signs every request: never to be logged or stored

// The game servers of the two regions, "https://..."; the player's country decides.
inline std::string koreaServer, southEastAsiaServer;
const std::string& serverOfRegion();

void SendPacket(PACKETTYPE type, const std::string& data, bool bShowIndicator);
void SendGetGameData();
void SendGetUserData();
void doubtAccount();  // loads it anew behind this answer or the next one, but not in a battle
void forgetPlayer();  // who goes back to the title: what is on its way still arrives, but its answers are for nobody
void SendPacketLoginServer(PACKETTYPE type, const std::string& data);  // before the account is loaded

// Diagnostics. With a type they can be sent before the sign-in.
void SendServerlog(const std::string& log);
void SendServerlog(const std::string& type, const std::string& log, const std::string& deviceid = "");
void SendTrace(const std::string& step);  // how far a device gets on its way into the game

// What a battle needs and what it has earned is sent until it arrives. Whoever sends it says so:
//
//   const NetworkManager::MustArrive opponent{Totalpacket_type::FindAI};
struct MustArrive {
  MustArrive(std::initializer_list<wire::Totalpacket_type> requests, bool outlasts = false);
  MustArrive(std::initializer_list<PACKETTYPE> requests, bool outlasts = false);
};
// Also at the next start, when the game closes in between.
struct Outlasts : MustArrive {
  Outlasts(std::initializer_list<wire::Totalpacket_type> requests) : MustArrive(requests, true) {}
  Outlasts(std::initializer_list<PACKETTYPE> requests) : MustArrive(requests, true) {}
};

bool isOnItsWay(wire::Totalpacket_type type);  // asked, and not answered yet
bool isOnItsWay(PACKETTYPE type);

// What will be asked at the next start, should the game end before. Who asks the same earlier means this.
void Plan(const std::string& data);
void SendPlanned();

void SetOnReceivePacket(PACKETTYPE type, std::function<void()> call);  // once, behind the next answer of that type
void SetIndicator(bool show);  // counted: hidden when as many answers came as were awaited
bool isStopped();              // by a box that says why

// A command, "number,values", on the battle (0), chat (1) or match (2) connection.
void SendServerTCP(const std::string& command, int channel);
inline int64_t tcpPacketTime = 0;  // when the last one left, until a clock has been measured by it; 0: none

}  // namespace NetworkManager
