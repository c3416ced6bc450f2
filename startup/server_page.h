// The server on which the player plays. When they leave it at that, the game goes on by itself.
#pragma once
#include "engine/routine.h"
#include "engine/state.h"

namespace TitleManager {

enum class ServerChoice { none, enter, logOut };
inline PerLogin<ServerChoice> serverChoice;

Routine askServers();    // which there are
Routine chooseServer();  // ends with the choice

}  // namespace TitleManager
