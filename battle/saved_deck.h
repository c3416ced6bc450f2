// A deck for the punitive war: the dice, their tiles and runes as they stood at the end of a co-op battle. The account has
// three places for one.
#pragma once
#include "battle/board/player.h"
#include "wire/saved_deck.h"

struct SavedDeck {
  static constexpr int places = 3;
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
  int combo = 0;  // of the dice that grow with merges

  static std::optional<SavedDeck> in(int place);  // none: nothing was saved there yet
  static SavedDeck of(player& side);              // as it stands now
  const Die* model(int kind) const;               // none where a die became another kind
  std::string text() const;                       // for the server
};
