// What developers see of a battle (./play --debug 1): figures in a window, and words on the field. The computer then leaves
// its own board alone, and summons need no SP.
#pragma once
#include "battle/base/battle_manager.h"
#include "engine/format.h"

namespace GameManager {

inline bool IsLogDebuggingMode = false;

void writeOnField(Vec2 world, const std::string& words);

// Tells beside a die or a monster what chance and rules have decided.
template <class... Values>
void explain(Vec2 world, std::string_view pattern, const Values&... values) {
  if (IsLogDebuggingMode) writeOnField(world, formatText(pattern, values...));
}

}  // namespace GameManager
