// The player who is signed in on this device.
#pragma once

namespace FileManager {

inline std::string id;  // the player's id, also used in the names of their preferences

// Returns the name under which the device stores something for this account. Players have another account on each server.
std::string perAccount(const std::string& name);

}  // namespace FileManager
