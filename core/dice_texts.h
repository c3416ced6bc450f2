// Texts that describe what dice do, with their values.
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
diceskilltype skillType(int kind, int skill);  // skill: 0 to 3
constexpr bool isTime(diceskilltype type) {
  return type == diceskilltype::increase_time || type == diceskilltype::decrease_time;
}

std::string GetDiceValueString(diceskilltype type, int value);  // times in seconds, shares in percent

// Describes the skill of a die. Can also show what the next class adds (green) and what a power-up adds (magenta).
enum class upgrade_show_state { none, classup, powerup, all };
std::string GetDiceSkillDesc(int kind, int diceClass, upgrade_show_state shown, bool isAwake = false);
std::string GetDiceSpecialSkillDesc(int kind, bool isAwake = false);

double attacksPerSecond(int pause);     // pause: milliseconds between two attacks
std::string perSecond(double attacks);  // "1.25/s"

}  // namespace ProcessButton
