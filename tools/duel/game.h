// One of the two games in a duel. It has no window, and plays by itself as its plan says.
#pragma once
#include "plan.h"

constexpr int killedExitCode = 9;  // exit code of a game that its plan has killed

// Plays one battle to its end, and writes what it sees into the folder. A game that was killed there continues its battle.
void playBattle(const Plan& plan, const std::string& server, const std::filesystem::path& folder, int player);
