// The buttons that lead to where each guide quest can be done.
#pragma once
#include "engine/node.h"
#include "ui/screens.h"

namespace ProcessButton {

enum class GuideQuestType_ {  // numbered as in the table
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
  UI_STATE page;  // the page that shows the button
  std::function<Node()> button;
};

std::vector<Step> pathTo(GuideQuestType_ type);

}  // namespace ProcessButton
