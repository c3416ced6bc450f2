// The guardians of the monster hunt: their three pieces of equipment, and what each of these adds. A piece belongs to the
// stat of its number: 0 damage, 1 speed, 2 critical.
#pragma once

namespace ProcessButton {

struct GuardianPiece {
  static constexpr int all = 3;
  GuardianPiece(int guardianId, int piece);
  int level;
  int step;  // the row of GuardianEnchant that its levels belong to; 0: there is none
  int start() const, end() const;
};

inline constexpr int guardianCriticalHit = 2;  // does so many times the damage

std::string guardianName(int guardianId);
int GetGuardianAddAbilityStat(int guardianId, int stat);  // in the unit of the tables: the pause between shots grows shorter

// As the player reads it: damage as monsters feel it, shots a second, critical.
std::string GetAddAbilityString(int stat);
std::string guardianStatText(int guardianId, int stat, int bonus);            // "Attack 1,150"
std::string guardianGain(int guardianId, int stat, int bonus, int newBonus);  // "+344"
double guardianDamagePerSecond(int guardianId);

}  // namespace ProcessButton
