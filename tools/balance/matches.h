// Chooses both sides of a battle: good decks, with three dice that deal damage and two others, unless the options say
// otherwise.
#pragma once
#include <thread>

#include "battles.h"
#include "strengths.h"

struct Options {
  int battles = 400, processes = int(std::thread::hardware_concurrency()), seed = 1, week = 9;
  std::vector<int> kinds, deck, against;
  bool awakened = false, newcomer = false, strongest = false;
  int kept = 0;  // how many dice of the deck's first kind to keep
  std::filesystem::path accounts;
  std::vector<std::string> decks;  // for --accounts, one after the other
};

using Match = std::array<Fighter, 2>;  // the player first

std::vector<int> kindsWhere(const std::function<bool(int kind)>& test);
int gradeOf(int kind);
bool isAwakened(int kind);

Match matchOf(const Options& options, int number);  // an odd number repeats the match before it, with swapped sides
Outcome play(LocalBattles& field, const Options& options, int number);
Routine hoard(player& side, int maxCount);  // keeps and powers up this many dice of its deck's first kind
Duel duelOf(const Options& options, const Outcome& outcome);
bool deckWon(const Outcome& outcome);  // true if the deck from the options won
