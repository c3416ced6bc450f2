// Whispers between friends. Each is stored until the friend's game has confirmed it, because an open connection may be dead.
#pragma once

namespace server {

struct Account;
struct World;

struct Whispers {
  std::map<std::string, int64_t> delayed{};  // by player: when whispers that exceeded the limit are sent
};

void sendWhisper(World& world, const Account& from, const std::string& to, std::string_view said);
void resendWhispers(World& world, const std::string& to);  // after a reconnect
void sendDelayedWhispers(World& world);

}  // namespace server
