// A deck for the punitive war, as written in accounts and requests: fields joined by &.
#pragma once
#include "record.h"

namespace wire {

struct SavedDeck {
  struct Die {
    int kind = 0, diceClass = 0, power = 0;
    auto fields() { return std::tie(kind, diceClass, power); }
  };
  struct Placed {
    int kind = 0, stars = 0;  // kind 0: the tile is empty
    auto fields() { return std::tie(kind, stars); }
  };
  struct Rune {
    int tile = -1, colour = 0, attack = 0, critical = 0, speed = 0;  // tile -1: no rune
    auto fields() { return std::tie(tile, colour, attack, critical, speed); }
  };
  static constexpr const char* never = "2020-01-01";
  std::string date = never;
  record::List<std::array<Die, 5>, '*', '#'> dice;
  record::List<std::array<Placed, 15>, '*', '#'> tiles;
  record::List<std::array<Rune, 3>, '*', '#'> runes;
  record::List<std::array<int, 10>, '#'> abilities{};  // [0]: the combo of the dice that grow with merges
  auto fields() { return std::tie(date, dice, tiles, runes, abilities); }
};

}  // namespace wire
