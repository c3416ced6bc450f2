// The player's account: how it starts, and how the game changes it.
#pragma once
#include "server/account.h"

server::Account experiencedPlayer();                            // has finished the tutorial
void change(server::Account& account, std::string_view field);  // "crystal 5000", "dice 12 12 5", "note day=20812"
void printChanges(const server::Account& now);                  // since the last call, and where the game shows other values
