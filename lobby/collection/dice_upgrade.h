// The window that shows what an upgrade has brought to a die.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

inline Node DiceUpgradePopup;   // the open one
void destryDiceUpgradePopup();

}  // namespace ProcessButton
