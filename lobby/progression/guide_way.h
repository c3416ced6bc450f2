// Where each task of the guide can be done, button by button.
#pragma once
#include "engine/node.h"
#include "ui/screens.h"
#include "wire/account.h"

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
  UI_STATE page;  // where the player finds it; none: anywhere
  std::function<Node()> button;
  const char* because = nullptr;  // a text: why it begins elsewhere
};

std::vector<Step> wayTo(GuideQuestType_ type);
std::vector<Step> wayTo(wire::DailyQuestIndex_ quest, int die);  // also of quests that the guide doesn't ask for

}  // namespace ProcessButton
