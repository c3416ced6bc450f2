// Who plays with whom, and what friends are doing now.
#pragma once
#include "account.h"
#include "times.h"

namespace server {

class Request;
struct World;

struct Friends {
  struct State {
    int doing;      // 0: in the lobby, 3: getting ready for a battle
    int64_t since;  // on the steady clock
  };
  std::unordered_map<std::string, State> states{};                // of players on the chat server
  std::unordered_map<std::string, std::set<std::string>> news{};  // whom each one's game may tell of what has changed
  Minute told{};                                                  // who was told so

  int stateOf(const std::string& player) const;                // -1: not here
  bool mayJoin(const std::string& player, int64_t now) const;  // somebody else might soon want a partner, too
};

void changeState(World& world, const std::string& player, int state);  // tells the friends

void sendNews(Request& request, const std::string& player);  // something has changed for them: their game asks what

std::string friendsOf(Request& request);  // id#class#name, joined by *
int friendRequests(const Account& account);
std::vector<std::string> friendsIn(const Account& account);  // their ids
bool isFriend(const Account& account, std::string_view other);

}  // namespace server
