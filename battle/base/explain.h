// Debug output during a battle (./play --debug 1): figures in a window, and labels on the field. In this mode the computer
// opponent doesn't act, summoning needs no SP, and merges always give the first die of the deck.
#pragma once
#include "battle/base/battle_manager.h"
#include "engine/format.h"

namespace GameManager {

inline bool IsLogDebuggingMode = false;

void showDebugLabel(Vec2 world, const std::string& words);

// In debug mode, writes the result of a random draw or a rule beside a die or a monster.
template <class... Values>
void explain(Vec2 world, std::string_view pattern, const Values&... values) {
  if (IsLogDebuggingMode) showDebugLabel(world, formatText(pattern, values...));
}

}  // namespace GameManager
