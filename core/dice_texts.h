// What dice do, in words, with their numbers.
#pragma once

namespace ProcessButton {

enum class diceskilltype {  // how a value of the tables is shown
  none,
  increase_value,
  decrease_value,
  increase_time,
  decrease_time,
  increase_per,
  decrease_per,
  const_value,
  max,
};
diceskilltype skillType(int kind, int skill);  // of its skill 0 to 3
constexpr bool isTime(diceskilltype type) {
  return type == diceskilltype::increase_time || type == diceskilltype::decrease_time;
}

std::string GetDiceValueString(diceskilltype type, int value);  // times in seconds, shares in percent
// A die's skill at a level, where it is asked for with what the next level adds (green) and one power-up (magenta).
enum class upgrade_show_state { none, classup, powerup, all };
std::string GetDiceSkillDesc(int kind, int diceClass, upgrade_show_state shown, bool isAwake = false);
std::string GetDiceSpecialSkillDesc(int kind, bool isAwake = false);

double attacksPerSecond(int pause);     // from the milliseconds between two
std::string perSecond(double attacks);  // "1.25/s"

}  // namespace ProcessButton
