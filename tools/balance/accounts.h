// Players whose accounts build/economy has saved week by week. They fight the opponents that the server finds for them.
#pragma once
#include "matches.h"

class SavedPlayers {
 public:
  explicit SavedPlayers(const Options& options);
  size_t size() const { return players.size(); }
  void play(LocalBattles& field, int player, const Done& done) const;  // plays one player's duels, spread over all weeks

 private:
  const Options& options;
  const std::filesystem::path file;
  std::vector<std::vector<std::string>> players;  // ids of the accounts, week by week
};

void printSavedPlayers(std::vector<Outcome> all);
