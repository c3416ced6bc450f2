// Whispers between friends. Each is stored until the friend's game has confirmed it, because an open connection may be dead.
#pragma once

namespace server {

struct Account;
struct World;

struct Whispers {
  std::map<std::string, int64_t> late{};  // by player: when whispers that exceeded the limit are sent
};

void passWhisper(World& world, const Account& from, const std::string& to, std::string_view said);
void repeatWhispers(World& world, const std::string& to);  // after a reconnect
void passLateWhispers(World& world);

}  // namespace server
