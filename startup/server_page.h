// The page where the player chooses a server. If they do nothing, the game continues with the one shown.
#pragma once
#include "engine/routine.h"
#include "engine/state.h"

namespace TitleManager {

enum class ServerChoice { none, enter, logOut };
inline PerLogin<ServerChoice> serverChoice;

Routine loadServers();                 // gets the list of servers
std::vector<std::string> fileHosts();  // each of them has the patch files; empty if the game server has them
Routine chooseServer();                // ends when the player has chosen

}  // namespace TitleManager
