// Accounts that have been played for weeks, against the opponents that the server finds for them.
#pragma once
#include "matches.h"

class Lives {
 public:
  explicit Lives(const Options& options);
  size_t size() const { return lives.size(); }
  void play(LocalBattles& field, int life, const Done& done) const;  // plays the life's duels, spread over all its weeks

 private:
  const Options& options;
  const std::filesystem::path file;
  std::vector<std::vector<std::string>> lives;  // ids of the accounts, week by week
};

void printLives(std::vector<Outcome> all);
