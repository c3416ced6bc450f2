// Accounts that have lived for weeks, against the opponents that the server finds for them.
#pragma once
#include "battles.h"

enum class Decks { own, highest, legendary, dealers };

class Lives {
 public:
  Lives(const std::filesystem::path& folder, Decks decks);
  size_t size() const { return lives.size(); }
  void play(LocalBattles& field, int life, int duels, const Done& done) const;  // spread over all its weeks

 private:
  std::filesystem::path file;
  Decks decks;
  std::vector<std::vector<std::string>> lives;  // ids, week by week
};

void printClasses(std::vector<Outcome> all);
