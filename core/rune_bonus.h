// The bonuses of runes in battles. A group lists the runes of one colour, joined by #: the key of the big rune, then the
// rows of the small ones. "0" is an empty place.
#pragma once

namespace ProcessButton {

// Adds the bonuses of the group's small runes to the three values.
void SetRunePlaneBonusStat_Type(std::string_view group, int& attackBonus, int& criticalBonus, int& speedBonus);
float getRuneSpecialSkillAddDamagePercent(std::string_view group);
// Returns how much a big rune raises a bonus: 0.1 means by 10%. `row` is the buff, `level` the level of the big rune.
float shareOfBuff(int row, int level);

}  // namespace ProcessButton
