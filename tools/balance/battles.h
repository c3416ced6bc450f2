// Plays battles in several processes, and collects how they ended.
#pragma once
#include "tests/modes_local/local_battles.h"

struct Outcome {
  int match = 0, winner = -1;                    // winner: 0 is me, 1 the opponent, -1 nobody in time
  int seconds = 0, waves = 0, stars = 0;         // stars: of the best die on the boards at the end
  int grade = 0, lead = 0;                       // the player's class, and the opponent's lead in fifths of a level
  std::array<std::array<float, 5>, 2> damage{};  // of each die in both decks
};

// The computer plays the account's side like a careful player, unless `prepare` changes that.
Outcome fight(LocalBattles& field, int match, const std::function<void(Battle_single&)>& prepare);

using Done = std::function<void(const Outcome&)>;
std::vector<Outcome> playAll(int processes, int jobs, const std::function<void(int job, const Done&)>& play);
