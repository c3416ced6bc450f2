// Players who look for an opponent or a partner, and the rooms in which friends wait for each other.
#pragma once

namespace server {

struct World;

class Match {
 public:
  void search(World& world, const std::string& player, int mode);
  int openRoom(World& world, const std::string& player, int mode);  // its number
  void joinRoom(World& world, const std::string& player, int number);
  std::string closeRoom(int number);                     // whose it was; empty: there is none
  void forget(World& world, const std::string& player);  // no longer waits for anybody
  void tick(World& world);

 private:
  struct Wait {
    std::string player;
    int mode;
    int64_t since, seen;  // seen: when they were last connected
    std::string guest{};  // who has come into their room while they weren't
  };
  void meet(World& world, const Wait& host, const std::string& guest, int number);
  void pair(World& world, const std::string& first, const std::string& second, int mode, bool friends);

  std::vector<Wait> searches;
  std::map<int, Wait> rooms;
  int lastBattle = 0;
};

}  // namespace server
