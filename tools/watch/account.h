// The player's account: how it begins, and what the game does to it.
#pragma once
#include "server/account.h"

server::Account experiencedPlayer();                            // behind all lessons
void change(server::Account& account, std::string_view field);  // "crystal 5000", "dice 12 12 5", "note day=20812"
void printChanges(const server::Account& now);  // since the last time, and where the game says something else
