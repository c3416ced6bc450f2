// The contents of boxes: the server draws from them, and the game shows them.
#pragma once

#include "tables.h"

namespace wire {

struct Chance {
  int row = 0;
  int64_t weight = 0;  // relative to the other rows
};
// Returns the rows that fit and have a weight above 0 in the given column.
std::vector<Chance> chancesOf(const Tables& tables, columns::Column weight, const std::function<bool(int row)>& fits);

// Goods of one type: gold, hero cards, big runes ...
struct BoxPart {
  goodsType type = goodsType::none;
  int rarity = 0;  // of dice and skins: 1 common to 4 legendary
  int64_t count = 0;
  int percent = 100;            // the chance that the box holds this part
  std::vector<Chance> kinds{};  // the possible kinds; empty for plain goods
  bool isListed = false;        // the table names the kinds of this box one by one
};

struct Box {
  std::vector<BoxPart> parts;  // in the order in which they are drawn
  std::vector<Goods> further;  // fixed goods that every such box holds
};

// Some boxes hold more for players of higher classes. Boxes with more than one kind of legendary dice also offer the hidden
// heroes that the player has woken.
struct BoxOwner {
  int64_t grade = 0;
  std::string_view wokenHeroes{};  // in the format of accounts
};
Box readBox(const Tables& tables, int row, const BoxOwner& owner);

}  // namespace wire
