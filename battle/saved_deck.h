// A deck for the punitive war: the dice, tiles and runes from the end of a co-op battle. An account can save three.
#pragma once
#include "battle/board/player.h"
#include "wire/saved_deck.h"

struct SavedDeck {
  static constexpr int slots = 3;
  using Die = wire::SavedDeck::Die;
  using Placed = wire::SavedDeck::Placed;
  struct Rune {
    int tile;
    BattleManager::RuneImage colour;
    int attack, critical, speed;
  };

  std::string date;
  std::array<Die, 5> dice;
  std::array<Placed, board::tiles> tiles;
  std::vector<Rune> runes;
  int combo = 0;  // combo count of the dice that get stronger with merges

  static std::optional<SavedDeck> load(int slot);  // none: nothing was saved there yet
  static SavedDeck of(player& side);               // the side's current board
  const Die* find(int kind) const;                 // null if that kind isn't in the deck
  std::string text() const;                        // for the server
};
