// One hit on a monster, by a die, a guardian, or something that a die has laid on the path.
#pragma once
#include "engine/geometry.h"

struct Hit {
  bool isme = true;  // the attacker's side
  int diceID = 0;    // kind of the attacking die; 0: none
  int64_t damage = 0;
  bool isCri = false;
  Color DamageColor;
  std::string rune_SpriteName = "None";
  int tileindex = -1;                       // tile whose damage statistics count this hit; -1: none
  int RateDamage = 0, TotalRateDamage = 0;  // extra damage in basis points: of the current HP, and of the full HP
  bool DrawForce = false;                   // its damage number never replaces an older one, however many there are

  Hit withDamage(int64_t newDamage) const {
    Hit hit = *this;
    hit.damage = newDamage;
    return hit;
  }
  Hit withDamage(int64_t newDamage, Color color) const {
    Hit hit = withDamage(newDamage);
    hit.DamageColor = color;
    return hit;
  }
};
