// Creates an account for the battle server, with every die in its first class and some runes.
#pragma once
#include "battle/base/kinds.h"
#include "server/world.h"

inline void createAccount(server::World& world, const std::string& player, const std::string& masteries = "") {
  server::Account account{player};
  for (int kind = 1; kind < int(dicekind::max); ++kind) account.dice.add({std::to_string(kind), std::to_string(kind), "1"});
  account[server::Text::nickname] = player;
  account[server::Text::runePlaneData] = "0#1#2#0#0#0*0#1#2#0#0#0*0#1#2#0#0#0";
  account[server::Text::MasteryData] = masteries;
  world.accounts.save(account);
}
