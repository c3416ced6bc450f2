// Searches for the strongest decks, and tests them against good decks and each other.
#pragma once
#include "matches.h"

void searchStrongest(LocalBattles& field, const Options& options);
