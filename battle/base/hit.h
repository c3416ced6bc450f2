// What a monster gets when a die, a guardian or what they laid strikes it.
#pragma once
#include "engine/geometry.h"

struct Hit {
  bool isme = true;  // whose die strikes
  int diceID = 0;    // its kind; 0: none
  int64_t damage = 0;
  bool isCri = false;
  Color DamageColor;
  std::string rune_SpriteName = "None";
  int tileindex = -1;                       // whose meter counts it
  int RateDamage = 0, TotalRateDamage = 0;  // of the life that is left, and of the full one, in basis points
  bool DrawForce = false;                   // its number is shown, however many fly

  Hit with(int64_t other) const {
    Hit hit = *this;
    hit.damage = other;
    return hit;
  }
  Hit with(int64_t other, Color color) const {
    Hit hit = with(other);
    hit.DamageColor = color;
    return hit;
  }
};
