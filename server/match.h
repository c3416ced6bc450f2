// Players who look for an opponent or a partner, and the rooms in which friends wait for each other.
#pragma once
#include "times.h"

namespace server {

struct World;

class Match {
 public:
  void search(World& world, const std::string& player, int mode, int64_t longest);  // ms, as their game says
  // Its number. Only who is invited by name can refuse it.
  int openRoom(World& world, const std::string& player, int mode, std::string_view invited = "");
  bool isOpen(const std::string& owner, std::string_view number) const;  // an invitation may come behind the room's end
  void joinRoom(World& world, const std::string& player, int number);
  void refuseRoom(World& world, const std::string& player, int number);
  // To the battle that awaits them, also once more: the first call may have gone into a dead connection. False: there is
  // none.
  bool call(World& world, const std::string& player);
  void comeBack(World& world, const std::string& player);  // on a new connection
  void forget(World& world, const std::string& player);    // no longer waits for anybody
  void stayAway(const std::string& player, int mode, int64_t now) { absences[mode].count(player, now); }  // though called
  void tick(World& world);

 private:
  struct Wait {
    std::string player;
    int mode;
    int64_t since;  // in a room: when the guest came
    int64_t seen;   // when they were last connected
    std::string invited{};
    std::string guest{};  // who has come into their room while they were away
    int64_t power = 0;    // of who looks for a duel
    int64_t longest = 0;  // ms that a search takes
  };
  static void dismissGuest(World& world, Wait& room);
  void meet(World& world, const Wait& host, const std::string& guest, int number);
  void pair(World& world, const std::string& first, const std::string& second, int mode, bool friends);

  std::vector<Wait> searches;
  std::unordered_map<std::string, Wait> ended;  // just now, with a word that the computer plays
  std::map<int, Wait> rooms;
  Minute wrongNumbers;
  std::map<int, Hour> absences;  // by mode
  int lastBattle = 0;
};

bool playWithComputer(World& world, const std::string& player, int mode);  // false: they aren't there

}  // namespace server
