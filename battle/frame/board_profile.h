// What a player brings to a battle: the owner of the account, a computer player as the server describes one, or a live
// player as their machine tells it.
#pragma once
#include "battle/board/player.h"

struct BoardProfile {
  struct Die {
    int kind = 0, diceClass = 1;
    DiceSkin skin;
  };
  std::string userid, nickname, trophy, castle = "0", castleLevel = "0", combatPower = "0", winRate;
  int grade = 0;
  std::string criticalDamage = "0";
  std::array<Die, 5> deck;
  std::array<player::RuneBonus, 3> runes;  // red, yellow, blue
  std::string bigRunes;                    // type_level of each of their buffs, by #
  std::array<int, 8> skinTotals{};
  std::string masteries;

  static BoardProfile ofAccount();
  static BoardProfile ofComputer(std::string_view record);
  static BoardProfile ofPeer(std::string_view list);  // all but who it is, the trophies and the kind of castle
  // For the battle server, which puts it together again for both players.
  std::string setUp(std::string_view roomData, std::string_view peer) const;

  void layDeck(player& side) const;
  void giveBonuses(player& side) const;  // and names
};
