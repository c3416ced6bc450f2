// One of the two games: it has no window, and plays by itself what its plan says.
#pragma once
#include "plan.h"

constexpr int killed = 9;  // how the process of a game ends that dies in its plan

// Plays one battle to its end and writes into the folder what it sees. A game that has died there before goes on.
void playBattle(const Plan& plan, const std::string& server, const std::filesystem::path& folder, int player);
