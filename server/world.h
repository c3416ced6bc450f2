// What all requests and messages share. It is used on the server's own thread alone.
#pragma once

#include <random>

#include "accounts.h"
#include "announcements.h"
#include "chat.h"
#include "connections.h"
#include "content.h"
#include "friends.h"
#include "match.h"
#include "times.h"
#include "whispers.h"

namespace server {

class BattleRoom;

enum class Ending { lost = 1, won = 0, open = 2 };  // open: it couldn't go on, or its server has started anew
struct Outcome {                                    // of a battle between players
  int mode = 0;
  Ending ending = Ending::open;
  int wave = 0;
  std::string partner{};  // or opponent
  int64_t began = 0;      // the date, which tells a player's battles apart
  auto fields() { return std::tie(mode, ending, wave, partner, began); }
};

struct World {
  Content content;
  Accounts accounts;
  std::function<int64_t()> now;          // the date, as engine/date.h counts it
  std::function<int64_t()> steady;       // milliseconds that only go forward
  std::string address;                   // of all servers, as the game needs it: an IP address
  bool standInShop = false;              // believes every receipt
  std::filesystem::path patch{};         // files for the game
  std::function<int64_t()> work{};       // the processor's time that the server has used, in microseconds
  std::filesystem::path folder{};        // where whoever runs the server writes to players
  std::vector<std::string> fileHosts{};  // from which games may fetch the patch instead, "https://..."
  std::mt19937_64 random{std::random_device{}()};
  // A name of this server, beside the address.
  std::function<bool(const std::string& name)> isNamed{};
  std::string url{};  // by which players join
  struct Session {
    std::string key;        // signs what the player's game sends; never stored
    std::string start{};    // of that game: "device.time"
    std::string address{};  // from which it has loaded the account; empty: this machine
    int capsulePrizes = 0;  // of which the player has heard
    int lines = 0;          // the same of whoever runs the server
  };
  std::unordered_map<std::string, Session> sessions{};  // of the players who have loaded their account
  Connections connections{};
  Match match{};
  Chat chat{};
  Friends friends{};
  Whispers whispers{};
  Announcements announcements{};
  std::multimap<std::string, std::shared_ptr<BattleRoom>> rooms{};  // by player, the latest last; each stands there twice
  struct ShownBoard {
    std::string rows;
    int64_t end;  // on the steady clock: then it is made anew
  };
  std::map<std::string, ShownBoard> boards{};  // by ranking and period
  int64_t nextPeriod = 0;                      // when events end and begin
  int capsulePrizes = 0;                       // great ones so far
  int64_t answers = 0;                         // to requests, of all players
  Hour newcomers{};                            // by addresses
  Minute requests{}, workFor{};                // the same, and by players
  Minute logged{};                             // lines, by who has brought them about

  bool isCalled(const std::string& host) const;  // false: who called that one was sent on by another server

  // Whoever shows no key signs in anew and gets one, each start of a game only once, however late it is heard. False:
  // another device has signed in since this key was given.
  bool enter(const std::string& player, std::string_view key, std::string_view start);
  const std::string& keyOf(const std::string& player);  // makes it when the player has none
  bool isKey(const std::string& player, const std::string& key) const;

  // What others bring about stands on one line of its own, and of each ten in a minute: they can't forge a line or fill the
  // disk. Whoever isn't known is somebodyAt(their address), which no player's id looks like.
  void log(void (*how)(std::string_view), const std::string& who, const std::string& what);

  int draw(int below) { return int(random() % uint64_t(below)); }
  std::shared_ptr<BattleRoom> roomOf(const std::string& player) const;     // the latest; none: they fight nobody
  void keepOutcome(const std::string& player, const Outcome& outcome);     // until it is paid
  std::vector<Outcome> takeOutcomes(const std::string& player, int mode);  // of battles that are over, the latest last
  bool isOwed(const std::string& player);                                  // the outcome of such a one

  // A message of that player. False: they send too much, and lose their duel.
  bool admits(Channel channel, const std::string& player, std::string_view message);
  void connected(Channel channel, const std::string& player, Outlet& outlet);
  void lost(Channel channel, const std::string& player);  // their connection has ended
  void tick();                                            // several times a second: what only time decides
};

std::string somebodyAt(std::string_view address);

}  // namespace server
