// Where each task of the guide can be done, button by button.
#pragma once
#include "engine/node.h"
#include "ui/screens.h"

namespace ProcessButton {

enum class GuideQuestType_ {  // as the table numbers them
  none,
  pvp,
  coop,
  makestar,
  cri,
  playHall,
  playCastle,
  getMonthEvent,
  getSpecialEvent,
  changeHero,
  heroLevelUp,
  powerreward,
  decomposeRune,
  getIdle,
  upgradeCastle,
  upgradeHall,
  playanything,
  opencardbox,
  equiprune,
  composerune,
};

struct Step {
  UI_STATE page;  // where the player finds it
  std::function<Node()> button;
};

std::vector<Step> wayTo(GuideQuestType_ type);

}  // namespace ProcessButton
