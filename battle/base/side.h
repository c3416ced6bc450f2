// What the field knows of a player: lives, the path of the monsters, and what may happen to the dice. `player` is one.
#pragma once
#include "battle/base/hit.h"
#include "engine/component.h"

struct Side : Component {
  bool isme = false;
  int hp = 4;                     // lives
  std::string castle = "0";       // "1": the great hall
  std::array<Vec2, 5> loadpoint;  // corners of the path, in the units of the monster zone

  bool greatHall() const { return castle == "1"; }
  Node root() const;  // "Player" or "Enemmy" of the battle screen
  Node monsterZone() const;

  virtual void earnSP(int value, bool isAbsorb = false) = 0;       // by what its dice do
  virtual void struck(const Hit& hit, Vec2 place, bool fell) = 0;  // its die has hit: meters, runes, SP for a kill
  virtual void layGas(Vec2 place, const Hit& hit, int tick, int milliseconds) = 0;

  // What bosses do to its dice; chance picks them. False: there are none that it could happen to.
  virtual bool petrify(int milliseconds) = 0;
  virtual bool stunDice() = 0;
  virtual void changeDice() = 0;
  virtual void takeStar(int tile, std::string_view fx = "") = 0;
  virtual Node freeDie() = 0;  // one that isn't held yet
  virtual void killDie(Node die) = 0;
  virtual void clearPath() = 0;  // of all that dice have laid there
};
