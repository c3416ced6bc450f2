// The deck, bonuses and names that a player brings to a battle: from this account, from the server for a computer player, or
// from the other player's machine.
#pragma once
#include "battle/board/player.h"

struct BoardProfile : wire::SetUp {
  std::string userid;

  static BoardProfile ofAccount();
  static BoardProfile ofComputer(std::string_view record);
  static BoardProfile ofPeer(std::string_view list);  // without user id, nickname, trophies and type of castle

  void setUpDeck(player& side) const;
  void applyBonuses(player& side) const;  // also sets the names
};
