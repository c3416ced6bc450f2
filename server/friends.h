// Friends: who they are and what they are doing now.
#pragma once
#include "account.h"
#include "counter.h"

namespace server {

class Request;
struct World;

struct Friends {
  struct State {
    int activity;   // 0: in the lobby, 3: getting ready for a battle
    int64_t since;  // on the steady clock
  };
  std::unordered_map<std::string, State> states{};                // of players on the chat server
  std::unordered_map<std::string, std::set<std::string>> news{};  // by player: whom their game may notify about changes
  MinuteCounter notifications{};                                  // how often players were notified

  int stateOf(const std::string& player) const;  // -1: offline
  // True if another player might soon look for a partner.
  bool isPartnerLikely(const std::string& player, int64_t now) const;
};

void changeState(World& world, const std::string& player, int state);  // also tells their friends

void refreshGame(Request& request, const std::string& player);  // makes their game load what has changed

std::string friendsOf(Request& request);  // id#class#name, joined by *
int friendRequests(const Account& account);
std::vector<std::string> friendsIn(const Account& account);  // their ids
bool isFriend(const Account& account, std::string_view other);

}  // namespace server
