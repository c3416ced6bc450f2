// Chat rooms. Everyone shares room "1"; guild 3 has room "-300". Each room stores its latest lines.
#pragma once
#include "connections.h"
#include "wire/rate_limit.h"

namespace server {

struct ChatRoom {
  std::set<std::string> members;
  std::deque<std::string> lines;       // in the format of wire::ChatLine, the oldest first
  size_t unsentLines = 0;              // number of latest lines that haven't been sent yet
  std::deque<std::string> lobbyLines;  // what lobbies show of the two newest unsent lines
  int64_t nextSend = 0;                // when the next lines can be sent; steady clock
  bool needsRefresh = false;           // the members' lobbies must still be asked to load news
  int64_t nextRefresh = 0;             // when they can be asked next
};

struct Invitation {  // messages to one player who is invited to a battle
  Batch invites, ends;
};

struct Chat {
  std::map<std::string, ChatRoom> rooms{};
  std::unordered_map<std::string, wire::RateLimit> rateLimits{};       // rate limits, by player, address or action
  std::map<std::string, std::map<std::string, Invitation>> invited{};  // by the room's owner, then by invited player
  std::unordered_map<std::string, int64_t> lastInvited{};              // when each player was last invited
  std::string lobby{};                                                 // the one or two lines that lobbies show, joined by &
  int64_t lobbyExpires = 0;                                            // when these lines expire

  bool allows(const std::string& what, wire::RateLimit rateLimit, int64_t now) {
    return rateLimits.try_emplace(what, rateLimit).first->second.allows(now);
  }
};

struct Account;
class Content;
struct World;

inline const std::string serverRoom = "1";  // all players are in it
std::string guildRoom(int64_t guild);

void refreshLobbies(World& world, const std::string& room);  // makes the members' lobbies load news soon

// Returns a chat line with the sender's data from their account, so that nobody can write in another player's name. Throws
// if the line is invalid.
std::string signedLine(const Content& content, const Account& account, std::string_view line);

void sendPendingChat(World& world);  // sends lines and calls for news that are due

// Sends open invitations again after a reconnect, because they may have gone into a dead connection.
void resendInvitations(World& world, const std::string& player);

// Forgets an invitation that the player has accepted or declined.
void forgetInvitation(World& world, const std::string& owner, const std::string& player);

// Ends all invitations into a room that has closed.
void withdrawInvitations(World& world, const std::string& owner);

}  // namespace server
