// What all requests and messages share. It is used on the server's own thread alone.
#pragma once

#include <random>

#include "accounts.h"
#include "content.h"

namespace server {

struct World {
  Content content;
  Accounts accounts;
  std::function<int64_t()> now;   // the date, as engine/date.h counts it
  std::string address;  // of all servers, as the game needs it: an IP address
  std::mt19937_64 random{std::random_device{}()};
  std::unordered_map<std::string, int> states{};  // players on the chat server: what they are doing
  std::unordered_map<std::string, std::string>
      keys{};  // of the players who have loaded their account; never stored

  const std::string& keyOf(const std::string& player);  // makes it when the player has none
  bool isKey(const std::string& player, const std::string& key) const;
  int draw(int below) { return int(random() % uint64_t(below)); }
};

std::string secret();  // 32 digits that nobody can guess

}  // namespace server
