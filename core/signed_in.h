// Who plays on this machine.
#pragma once

namespace FileManager {
inline std::string id;  // of the signed-in user: part of the names of this player's preferences
}
