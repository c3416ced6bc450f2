// One side as the field knows it: its lives, the monsters' path, and what can happen to its dice. `player` implements it.
#pragma once
#include "battle/base/hit.h"
#include "engine/component.h"

struct Side : Component {
  bool isme = false;
  int hp = 4;                     // lives
  std::string castle = "0";       // "0": the castle, "1": the great hall
  std::array<Vec2, 5> loadpoint;  // corners of the path, in the units of the monster zone

  bool hasGreatHall() const { return castle == "1"; }
  Node screenPart() const;  // "Player" or "Enemmy" of the battle screen
  Node monsterZone() const;

  virtual void earnSP(int value, bool isAbsorb = false) = 0;  // SP that its dice have earned
  // One of its dice has hit a monster: counts the damage. A kill can also bring rune experience and SP.
  virtual void recordHit(const Hit& hit, Vec2 place, bool killed) = 0;
  virtual void layGas(Vec2 place, const Hit& hit, int tick, int milliseconds) = 0;

  // Boss attacks on its dice. petrify() and stunDice() choose random dice, and return false if there are none.
  virtual bool petrify(int milliseconds) = 0;
  virtual bool stunDice() = 0;
  virtual void changeDice() = 0;
  virtual void removeStar(int tile, std::string_view fx = "") = 0;
  virtual Node pickFreeDie() = 0;  // a random one that isn't stunned or petrified
  virtual void killDie(Node die) = 0;
  virtual void clearPath() = 0;  // removes everything that dice have laid there
};
