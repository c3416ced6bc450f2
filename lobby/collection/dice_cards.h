// The cards of the dice page's lists.
#pragma once
#include "core/playerinfo.h"
#include "engine/node.h"

namespace GameManager {

using DiceRow = playerinfo::Row<playerinfo::ST_Inventory_Dice>;

// The three lists below each other: what the player has, can get, and hidden heroes that rest.
struct DiceLists {
  DiceLists();  // empties them
  Node owned, missing, hidden;
  void stack() const;  // places them, without the empty ones
};

// Cards on the way to the next level. No cost: it is the last one.
struct Progress {
  int cards;
  std::optional<int> cost;
  int gold = 0;  // what the next level costs besides
  bool enough() const { return cost && cards >= *cost; }
};
Progress progressOf(const DiceRow& die);
void showProgress(Node card, const Progress& progress);

constexpr int legendary = 4, awakened = 5, hiddenHero = 6;  // grades
int gradeOf(int kind);                                      // of dice; 0 when the data have none
int keyOf(int kind);                                        // of the player's own die, awakened or not; 0: none
bool isAvailable(const DiceRow& hiddenHero);                // awake, or with battles left
void showTribe(Node card, int tribe);                       // its sign and, behind the die, its colour

// An owned die as it looks now: picture, signs and glow. What a place lacks is left out.
void drawFace(Node place, int key, const DiceRow& die);

Node addDieCard(Node list, int key, const DiceRow& die);
Node addMissingCard(Node list, int kind);

}  // namespace GameManager
