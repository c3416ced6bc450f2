// Chat rooms: "1" is the server's, that of guild n is "-100n". Each keeps its last lines.
#pragma once
#include "connections.h"
#include "wire/pace.h"

namespace server {

struct ChatRoom {
  std::set<std::string> members;
  std::deque<std::string> lines;       // as wire::ChatLine tells, the oldest first
  size_t unheard = 0;                  // of the last ones: they go out together
  std::deque<std::string> forLobbies;  // and what lobbies show of the newest two of them
  int64_t next = 0;                    // when
  bool hasNews = false;                // lobbies of whoever is here will ask what is new
  int64_t nextNews = 0;                // when
};

struct Invitation {  // to one player, into somebody's room
  Batch invites, ends;
};

struct Chat {
  std::map<std::string, ChatRoom> rooms{};
  std::unordered_map<std::string, wire::Pace> paces{};                 // of what each player does, and each address
  std::map<std::string, std::map<std::string, Invitation>> invited{};  // by who has a room for them
  std::unordered_map<std::string, int64_t> lastInvited{};              // when somebody has invited each player
  std::string lobby{};                                                 // the one or two lines that lobbies show, joined by &
  int64_t lobbyEnds = 0;                                               // when these are old

  bool allows(const std::string& what, wire::Pace pace, int64_t now) {
    return paces.try_emplace(what, pace).first->second.allows(now);
  }
};

struct Account;
class Content;
struct World;

inline const std::string serverRoom = "1";  // everybody who plays is there
std::string guildRoom(int64_t guild);

void callForNews(World& world, const std::string& room);  // lobbies of whoever is there ask soon what is new

// Who speaks is for the server to say: the line holds what the account says of them, not what was sent.
std::string signedLine(const Content& content, const Account& account, std::string_view line);

void passAll(World& world);  // lines and news that are due

// A new connection may follow a dead one, into which these have gone.
void repeatInvitations(World& world, const std::string& player);

void forgetInvitation(World& world, const std::string& owner, const std::string& player);  // who came, or doesn't want to

// Their room is closed: nobody can come any more.
void withdrawInvitations(World& world, const std::string& owner);

}  // namespace server
