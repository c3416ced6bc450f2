// The state that all requests and messages share. Only the server's thread may use it.
#pragma once

#include <random>

#include "accounts.h"
#include "announcements.h"
#include "chat.h"
#include "connections.h"
#include "content.h"
#include "counter.h"
#include "friends.h"
#include "match.h"
#include "whispers.h"

namespace server {

class BattleRoom;

enum class Ending { lost = 1, won = 0, open = 2 };  // open: the battle was aborted, or the server restarted
struct Outcome {                                    // of a battle between players
  int mode = 0;
  Ending ending = Ending::open;
  int wave = 0;
  std::string partner{};  // or opponent
  int64_t began = 0;      // start date; identifies the battle among the player's others
  auto fields() { return std::tie(mode, ending, wave, partner, began); }
};

struct World {
  Content content;
  Accounts accounts;
  std::function<int64_t()> now;          // the date, as engine/date.h counts it
  std::function<int64_t()> steady;       // milliseconds that never go back
  std::string address;                   // IP address of all servers, as games receive it
  bool standInShop = false;              // true: purchases cost no real money; false: they are refused
  std::filesystem::path patch{};         // patch files for games
  std::function<int64_t()> cpuTime{};    // processor time of the server so far, in microseconds
  std::filesystem::path folder{};        // with the files of announcements.h
  std::vector<std::string> fileHosts{};  // games may download the patch from these instead, "https://..."
  std::mt19937_64 random{std::random_device{}()};
  // True if the server also has this name, besides its address.
  std::function<bool(const std::string& name)> isOwnName{};
  std::string url{};  // address with which players join
  struct Session {
    std::string key;            // signs what the player's game sends; never stored
    std::string runId{};        // identifies this run of the game: "device.time"
    std::string address{};      // from which the game has loaded the account; empty: this machine
    int seenCapsulePrizes = 0;  // number of great prizes that the player has seen
    int seenLines = 0;          // number of announced lines that the player has seen
  };
  std::unordered_map<std::string, Session> sessions{};  // of players who have loaded their account
  Connections connections{};
  Match match{};
  Chat chat{};
  Friends friends{};
  Whispers whispers{};
  Announcements announcements{};
  // By player, the latest last. Each room has an entry for both of its players.
  std::multimap<std::string, std::shared_ptr<BattleRoom>> rooms{};
  struct CachedBoard {
    std::string rows;
    int64_t end;  // steady clock; after that, the board is built again
  };
  std::map<std::string, CachedBoard> cachedBoards{};  // by ranking and period
  int64_t nextPeriod = 0;                             // when the next event ends or begins
  int capsulePrizes = 0;                              // number of great prizes so far
  int64_t answers = 0;                                // number of answers to requests so far
  HourCounter newcomers{};                            // new accounts, by address
  MinuteCounter requests{}, cpuTimes{};               // requests and their processor time, by address and player
  MinuteCounter logLines{};                           // log lines, by the player or address that caused them

  // False if the game has called another host. Then another server is passing on its sign-in.
  bool isOwnHost(const std::string& host) const;

  // Signs a player in. A game that has just started has no key yet: it gets a new session, which ends the player's earlier
  // one on any device. A repeated or late request doesn't start another. Returns false if the key belongs to an earlier
  // session, because another device has signed in since.
  bool signIn(const std::string& player, std::string_view key, std::string_view runId);
  const std::string& sessionKeyOf(const std::string& player);  // creates one if the player has none
  bool isSessionKey(const std::string& player, const std::string& key) const;

  // Logs what a player or stranger has caused: on one line, and at most ten lines a minute for each of them. So they can't
  // forge lines or fill the disk. Strangers are called somebodyAt(their address), which no player's id looks like.
  void log(void (*how)(std::string_view), const std::string& who, const std::string& what);

  int randomBelow(int limit) {
    if (limit < 1) throw std::runtime_error("nothing to choose from");
    return int(random() % uint64_t(limit));
  }
  // The latest room, also while the player looks at the result. None if it is closed.
  std::shared_ptr<BattleRoom> roomOf(const std::string& player) const;
  void saveOutcome(const std::string& player, const Outcome& outcome);  // stores it until it is paid
  // Removes and returns those of finished battles, the latest last.
  std::vector<Outcome> takeOutcomes(const std::string& player, int mode);
  bool hasUnpaidOutcome(const std::string& player);  // true if the outcome of a finished battle isn't paid yet

  // Rate limit for a player's messages. False if they send too much: they then also lose their duel.
  bool allows(Channel channel, const std::string& player, std::string_view message);
  void onConnected(Channel channel, const std::string& player, Outlet& outlet);
  void onDisconnected(Channel channel, const std::string& player);  // their connection has ended
  void tick();  // ten times a second: handles everything that only depends on time
};

std::string somebodyAt(std::string_view address);

}  // namespace server
