// Players who look for an opponent or a partner, and the rooms in which friends wait for each other.
#pragma once

namespace server {

struct World;

class Match {
 public:
  void search(World& world, const std::string& player, int mode);
  // Its number. Only who is invited by name can refuse it.
  int openRoom(World& world, const std::string& player, int mode, std::string_view invited = "");
  void joinRoom(World& world, const std::string& player, int number);
  void refuseRoom(World& world, const std::string& player, int number);
  void forget(World& world, const std::string& player);  // no longer waits for anybody
  void tick(World& world);

 private:
  struct Wait {
    std::string player;
    int mode;
    int64_t since, seen;  // seen: when they were last connected
    std::string invited{};
    std::string guest{};  // who has come into their room while they weren't
  };
  struct Guesses {  // numbers that no room has
    int wrong = 0;
    int64_t until = 0;
  };
  void meet(World& world, const Wait& host, const std::string& guest, int number);
  void pair(World& world, const std::string& first, const std::string& second, int mode, bool friends);

  std::vector<Wait> searches;
  std::map<int, Wait> rooms;
  std::map<std::string, Guesses> guesses;  // of the last minute
  int lastBattle = 0;
};

}  // namespace server
