// Who plays on this machine.
#pragma once

namespace FileManager {

inline std::string id;  // of the signed-in user: part of the names of this player's preferences

// The name of something that this device keeps for the account. The same player has another one on each server.
std::string ofThisAccount(const std::string& name);

}  // namespace FileManager
