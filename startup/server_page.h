// The server on which the player plays. When they leave it at that, the game goes on by itself.
#pragma once
#include "engine/routine.h"

namespace TitleManager {

enum class ServerChoice { none, enter, logOut };
inline ServerChoice serverChoice;

Routine chooseServer();  // ends with the choice

}  // namespace TitleManager
