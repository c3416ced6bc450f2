// What a player brings to a battle: the owner of the account, a computer player as the server describes one, or a live
// player as their machine tells it.
#pragma once
#include "battle/board/player.h"

struct BoardProfile : wire::SetUp {
  std::string userid;

  static BoardProfile ofAccount();
  static BoardProfile ofComputer(std::string_view record);
  static BoardProfile ofPeer(std::string_view list);  // all but who it is, the trophies and the kind of castle

  void layDeck(player& side) const;
  void giveBonuses(player& side) const;  // and names
};
