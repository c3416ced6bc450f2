#include "dice_texts.h"

#include "core/game_data.h"
#include "core/text_manager.h"
#include "engine/format.h"

using namespace GameDataManager;

namespace ProcessButton {

std::string GetDiceValueString(diceskilltype type, int value) {
  using enum diceskilltype;
  if (type == increase_time || type == decrease_time) return toText(float(value) / 1000, "0.##");
  if (type == increase_per || type == decrease_per) return toText(float(value) / 100, "0.##");
  return std::to_string(value);
}

std::string GetDiceSpecialSkillDesc(int kind, bool isAwake) {
  using enum diceTemplate_;
  std::array<std::string, 3> values;
  for (int i = 0; i < 3; ++i) {
    const auto text = cell(SpecailSkill_Value01 + 2 * i, kind);
    const auto type = diceskilltype(readInt(cell(SpecailSkill_Type01 + 2 * i, kind)).value_or(0));
    const auto value = readInt(text);
    const bool isShare = type == diceskilltype::increase_value || type == diceskilltype::increase_per;
    const float unit = isShare ? 0.01f : type == diceskilltype::increase_time ? 0.001f : 0;
    values[size_t(i)] = value && unit > 0 ? toText(float(*value) * unit) : std::string(text);
  }
  const std::string key = std::string(cell(SpecailSkill_Desc, kind)) + (isAwake ? "_1" : "");
  return formatText(TextManager::GetString(key), values[0], values[1], values[2]);
}

}  // namespace ProcessButton
