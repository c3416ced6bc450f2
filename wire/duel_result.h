// The rewards of a duel. The fields have the same order as in the server's answer.
#pragma once
#include <tuple>

namespace wire {

struct DuelResult {
  struct Row {
    int64_t trophies = 0, gold = 0, dia = 0;
  };
  Row battle, streak, burning;            // for the duel itself, for the winning streak, for burning time
  int64_t winStreak = 0, loseStreak = 0;  // including this duel
  int64_t change = 0;                     // in the player's trophies, which never fall below 0

  int64_t gold() const { return battle.gold + streak.gold + burning.gold; }
  int64_t dia() const { return battle.dia + streak.dia + burning.dia; }

  auto fields() {
    return std::tie(battle.trophies, battle.gold, battle.dia, streak.trophies, streak.gold, streak.dia, burning.trophies,
                    burning.gold, burning.dia, winStreak, loseStreak, change);
  }
};

}  // namespace wire
