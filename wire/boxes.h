// What boxes hold: the server draws from it, and the game shows it.
#pragma once

#include "tables.h"

namespace wire {

struct Chance {
  int row = 0;
  int64_t weight = 0;  // among the others
};
// The rows that fit, by the weights in a column.
std::vector<Chance> chancesOf(const Tables& tables, columns::Column weight, const std::function<bool(int row)>& fits);

// Goods of one type: gold, hero cards, big runes ...
struct BoxPart {
  goodsType type = goodsType::none;
  int rarity = 0;  // of dice and skins: 1 common to 4 legendary
  int64_t count = 0;
  int percent = 100;            // how likely the box holds them at all
  std::vector<Chance> kinds{};  // that they can be; plain goods have none
  bool isListed = false;        // these are a few that the box names
};

struct Box {
  std::vector<BoxPart> parts;  // in the order in which they are drawn
  std::vector<Goods> further;  // always the same
};

// Some hold more for players of higher classes. Heroes that the player has woken come among several legendary dice.
struct BoxOwner {
  int64_t grade = 0;
  std::string_view wokenHeroes{};  // as accounts list them
};
Box readBox(const Tables& tables, int row, const BoxOwner& owner);

}  // namespace wire
