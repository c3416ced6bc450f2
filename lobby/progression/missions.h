// The mission board in the tavern: dice go away for hours and come back with a reward.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

struct Mission {
  enum State { ready, away, claimed };

  int place = 0;  // on the board: today's come first, then those of earlier days
  int row = 0;    // in the table
  State state = ready;
  std::vector<int> dice{};  // the kinds that are away
  int64_t end = 0;

  bool isBack() const;  // true once the dice have returned with the reward
};

std::vector<Mission> missions();  // all of them, also claimed ones
int missionReddotCheck();         // number of missions that need dice or have a reward to claim

inline Window MissionBoardPopup{Lasts::screen};  // the window where dice are chosen
void ShowMissionBoardPopup(const Mission& mission);
void SelectSupportHero();  // only shows the player's dice

}  // namespace ProcessButton
