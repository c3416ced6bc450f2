// The cards of the dice page's lists.
#pragma once
#include "core/playerinfo.h"
#include "engine/node.h"

namespace GameManager {

using DiceRow = playerinfo::Row<playerinfo::ST_Inventory_Dice>;

// The three lists of the page, one below the other: owned dice, dice to get, and hidden heroes that can't fight now.
struct DiceLists {
  DiceLists();  // empties the lists
  Node owned, missing, hidden;
  void stack() const;  // places the lists and hides the empty ones
};

// Cards collected for the next level of a die or skin. No cost: it has reached the last level.
struct Progress {
  int cards;
  std::optional<int> cost;
  int gold = 0;  // the price of the next level
  bool hasEnoughCards() const { return cost && cards >= *cost; }
};
Progress progressOf(const DiceRow& die);
void showProgress(Node card, const Progress& progress);

constexpr int legendary = 4, awakened = 5, hiddenHero = 6;  // grades
int gradeOf(int kind);                                      // of a dice kind; 0 if the data has none
int keyOf(int kind);                                        // key of the player's die of this kind, awakened or not; 0: none
bool isAvailable(const DiceRow& hiddenHero);                // woken, or with battles left
void showTribe(Node card, int tribe);                       // the tribe's sign, and its colour behind the die

// Draws the picture, signs and glow of an owned die. Skips the parts that a place doesn't have.
void drawFace(Node place, int key, const DiceRow& die);

Node addDieCard(Node list, int key, const DiceRow& die);
Node addMissingCard(Node list, int kind);

}  // namespace GameManager
