// What dice do, in words, with their numbers.
#pragma once

namespace ProcessButton {

enum class diceskilltype {   // how a value of the tables is shown
  none, increase_value, decrease_value, increase_time, decrease_time, increase_per, decrease_per, const_value, max,
};

std::string GetDiceValueString(diceskilltype type, int value);   // times in seconds, shares in percent
std::string GetDiceSpecialSkillDesc(int kind, bool isAwake = false);

}  // namespace ProcessButton
