// The strongest decks that can be found, and how they do against good ones and each other.
#pragma once
#include "matches.h"

void searchStrongest(LocalBattles& field, const Options& options);
