// The server on which the player plays. When they leave it at that, the game goes on by itself.
#pragma once
#include "engine/routine.h"
#include "engine/state.h"

namespace TitleManager {

enum class ServerChoice { none, enter, logOut };
inline PerLogin<ServerChoice> serverChoice;

Routine askServers();                  // which there are
std::vector<std::string> fileHosts();  // from any of them the patch comes; none: from the server itself
Routine chooseServer();                // ends with the choice

}  // namespace TitleManager
