// What friends whisper to each other. It stays until the friend's game has heard it: a connection that stands may be dead.
#pragma once

namespace server {

struct Account;
struct World;

struct Whispers {
  std::map<std::string, int64_t> late{};  // when players hear what was too much at once
};

void passWhisper(World& world, const Account& from, const std::string& to, std::string_view said);
void repeatWhispers(World& world, const std::string& to);  // on a new connection
void passLateWhispers(World& world);

}  // namespace server
