// Matchmaking: players who look for an opponent or partner, and the rooms in which friends wait for each other.
#pragma once
#include "counter.h"

namespace server {

struct World;

class Match {
 public:
  // `timeout`: milliseconds until a computer opponent takes over, as the game shows them.
  void search(World& world, const std::string& player, int mode, int64_t timeout);
  // Returns the room's number. Only a player who is invited by name can decline.
  int openRoom(World& world, const std::string& player, int mode, std::string_view invited = "");
  bool isOpen(const std::string& owner, std::string_view number) const;  // false for an invitation whose room has closed
  void joinRoom(World& world, const std::string& player, int number);
  void refuseRoom(World& world, const std::string& player, int number);
  // Sends a player to the battle that awaits them, or returns false if there is none. Can be repeated, because the first
  // call may have gone into a dead connection.
  bool sendToBattle(World& world, const std::string& player);
  void reconnect(World& world, const std::string& player);  // the player has a new connection
  void cancel(World& world, const std::string& player);     // ends their search and closes their room
  // Counts a no-show: the player didn't come to a battle or, in co-op, lost it within the first waves. After three in an
  // hour, the player's searches only find the computer for the rest of that hour.
  void countNoShow(const std::string& player, int mode, int64_t now) { noShows[mode].count(player, now); }
  // Counts a duel of two players who had searched. After ten victories of one over the other in a day, their searches find
  // other opponents. Otherwise, a second phone that always loses would soon bring its owner everything. Returns true for the
  // tenth victory.
  bool countVictory(const std::string& winner, const std::string& loser, int64_t now);
  void tick(World& world);

 private:
  struct WaitingPlayer {
    std::string player;
    int mode;
    int64_t waitingSince;  // start of the search, or when the room's guest came; steady clock
    int64_t lastSeen;      // when they were last connected
    std::string invited{};
    std::string guest{};  // has joined while the owner was away
    int64_t power = 0;    // only for duels
    int64_t timeout = 0;  // ms until a computer opponent takes over
  };
  bool haveDuelledEnough(const std::string& first, const std::string& second, int64_t now);
  static void dismissGuest(World& world, WaitingPlayer& room);
  void startFriendBattle(World& world, const WaitingPlayer& host, const std::string& guest, int number);
  void startBattle(World& world, const std::string& first, const std::string& second, int mode, bool friends);

  std::vector<WaitingPlayer> searches;
  std::unordered_map<std::string, WaitingPlayer> endedSearches;  // searches that have just ended with a computer opponent
  std::map<int, WaitingPlayer> rooms;
  MinuteCounter wrongNumbers;
  std::map<int, HourCounter> noShows;  // by mode
  DayCounter victories;                // of one player over another, by "winner loser"
  int lastBattle = 0;
};

bool playWithComputer(World& world, const std::string& player, int mode);  // false if the player isn't connected

}  // namespace server
