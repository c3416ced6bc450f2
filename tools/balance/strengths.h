// Estimates from all duels how much each kind of dice helps its deck. A deck's strength is the sum of its five dice.
#pragma once

struct Duel {
  std::array<std::array<int, 5>, 2> decks;
  int winner;  // the winner's side; -1: no winner
};

struct Strength {
  double value = 0, deviation = 1;  // log-odds, compared with an average kind
};

std::map<int, Strength> strengthsIn(const std::vector<Duel>& duels);

inline double chanceToWin(double strength) { return 1 / (1 + std::exp(-strength)); }
inline double marginOfError(double share, int duels) {
  return 2 * std::sqrt(share * (1 - share) / duels);
}  // 95 % lie within
