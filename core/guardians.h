// The guardians of the monster hunt and their three pieces of equipment. Each piece raises the stat with the same number:
// 0 damage, 1 speed, 2 critical.
#pragma once

namespace ProcessButton {

struct GuardianPiece {
  static constexpr int all = 3;
  GuardianPiece(int guardianId, int piece);
  int level;
  int step;  // the row of GuardianEnchant for the guardian's evolution, or 0
  int start() const, end() const;
};

inline constexpr int guardianCriticalHit = 2;  // the factor for the damage of critical hits

std::string guardianName(int guardianId);
int GetGuardianAddAbilityStat(int guardianId,
                              int stat);  // the equipment's bonus; for speed, milliseconds less between shots

std::string GetAddAbilityString(int stat);  // "Attack"
// Stats as the player reads them: damage, shots per second, and critical hits in percent.
std::string guardianStatText(int guardianId, int stat, int bonus);            // "Attack 1,150"
std::string guardianGain(int guardianId, int stat, int bonus, int newBonus);  // "+344"
double guardianDamagePerSecond(int guardianId);

}  // namespace ProcessButton
