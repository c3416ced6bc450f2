// What the runes of a plane add to battles. A group holds the runes of one colour, by #: the key of its big rune, then
// the rows of its runes; "0" is an empty place.
#pragma once

namespace ProcessButton {

void SetRunePlaneBonusStat_Type(std::string_view group, int& attackBonus, int& criticalBonus,
                                int& speedBonus);  // adds to them
float getRuneSpecialSkillAddDamagePercent(std::string_view group);
float shareOfBuff(int row, int level);  // by which such a buff of a big rune of that level strengthens runes

}  // namespace ProcessButton
