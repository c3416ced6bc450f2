/*
 * Turns the numbers in a die's table row into descriptions for the player. Each number gets its
 * unit from its skill type, then the steps to the next class or power-up are added in colour, and
 * the results fill the places in a translated text. The normal skill goes through valueWithSteps,
 * while the special skill has its own rules for units. The tables are read anew on each call, so
 * the game data and the language must be loaded first.
 */
#include "dice_texts.h"

#include "core/game_data.h"
#include "core/text_manager.h"
#include "engine/format.h"

using namespace GameDataManager;

namespace ProcessButton {

diceskilltype skillType(int kind, int skill) {
  // The columns of the four skills are 30 apart, so skill 2 is read 60 columns after skill1_type.
  // An empty cell gives the type none.
  return diceskilltype(readInt(cell(diceTemplate_::skill1_type + 30 * skill, kind)).value_or(0));
}

std::string GetDiceValueString(diceskilltype type, int value) {
  using enum diceskilltype;
  // 1500 milliseconds become "1.5", and a share of 250 becomes "2.5". Other types stay whole
  // numbers.
  if (isTime(type)) return toText(float(value) / 1000, "0.##");
  if (type == increase_per || type == decrease_per) return toText(float(value) / 100, "0.##");
  return std::to_string(value);
}

namespace {

// A block of values has 20 columns for the classes, at places 0 to 19, and the power-up step at
// place 20.
constexpr int maxClass = 20;

// Returns "(+0.25)" or "(-0.5)". Some tables write the steps of falling values without a minus sign.
std::string step(diceskilltype type, int value) {
  using enum diceskilltype;
  if (value == 0) return "";
  // With the absolute value, both 50 and -50 in the table give "(-50)" for a falling type. Types
  // that neither rise nor fall get no brackets.
  const bool isDecrease = type == decrease_value || type == decrease_time || type == decrease_per;
  const std::string text = GetDiceValueString(type, isDecrease ? -std::abs(value) : value);
  if (type == increase_value || type == increase_time || type == increase_per) return "(+" + text + ")";
  return isDecrease ? "(" + text + ")" : text;
}

// Returns a value and its steps. `first` is the column for class 1. The column after class 20 is the step of a power-up.
std::string valueWithSteps(diceskilltype type, diceTemplate_ first, int kind, int diceClass, upgrade_show_state shown) {
  using enum upgrade_show_state;
  const auto at = [&](int place) { return readInt(cell(first + place, kind)).value_or(0); };
  // Class 5 reads places 4 and 5. At class 20, both reads hit place 19, so the difference is 0 and
  // no step is shown. diceClass must be at least 1, or the read would start before the block.
  const int value = at(diceClass - 1), next = at(std::min(diceClass, maxClass - 1));
  std::string text = value == 0 ? "" : GetDiceValueString(type, value);
  const auto add = [&](const char* color, const std::string& gain) {
    if (!gain.empty()) text += color + gain + "[-]";
  };
  if (shown == classup || shown == all) add("[00ff00]", step(type, next - value));
  if (shown == powerup || shown == all) add("[ff00ff]", step(type, at(maxClass)));
  return text;
}

}  // namespace

std::string GetDiceSkillDesc(int kind, int diceClass, upgrade_show_state shown, bool isAwake) {
  // Damage has no type column of its own and is treated as a rising whole number.
  std::array<std::string, 5> values{
      valueWithSteps(diceskilltype::increase_value, diceTemplate_::damage1, kind, diceClass, shown)};
  for (int skill = 0; skill < 4; ++skill)
    values[size_t(skill + 1)] =
        valueWithSteps(skillType(kind, skill), diceTemplate_::skill1_value1 + 30 * skill, kind, diceClass, shown);
  // The text for an awakened die has the same key with "_1" at the end.
  const std::string key = std::string(cell(diceTemplate_::skill_desc, kind)) + (isAwake ? "_1" : "");
  return formatText(TextManager::GetString(key), values[0], values[1], values[2], values[3], values[4]);
}

std::string GetDiceSpecialSkillDesc(int kind, bool isAwake) {
  using enum diceTemplate_;
  std::array<std::string, 3> values;
  for (int i = 0; i < 3; ++i) {
    // Value and type columns alternate, hence the step of 2.
    const auto text = cell(SpecailSkill_Value01 + 2 * i, kind);
    const auto type = diceskilltype(readInt(cell(SpecailSkill_Type01 + 2 * i, kind)).value_or(0));
    const auto value = readInt(text);
    const bool isPercentage = type == diceskilltype::increase_value || type == diceskilltype::increase_per;
    // Here increase_value is in hundredths too, unlike in GetDiceValueString: 250 becomes 2.5. A
    // time of 1500 becomes 1.5. Unit 0 marks types whose cell is shown as it stands, as are cells
    // that aren't numbers.
    const float unit = isPercentage ? 0.01f : type == diceskilltype::increase_time ? 0.001f : 0;
    values[size_t(i)] = value && unit > 0 ? toText(float(*value) * unit) : std::string(text);
  }
  const std::string key = std::string(cell(SpecailSkill_Desc, kind)) + (isAwake ? "_1" : "");
  return formatText(TextManager::GetString(key), values[0], values[1], values[2]);
}

// A pause of 800 ms gives 1.25 attacks; a pause of 0 or less gives 0 instead of a division by
// zero.
double attacksPerSecond(int pause) { return pause > 0 ? 1000.0 / pause : 0; }
std::string perSecond(double attacks) { return toText(attacks, "0.##") + TextManager::GetString("PB_TEXT_ATTACKSPEEDPER"); }

}  // namespace ProcessButton
