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

  bool isBack() const;  // with the reward
};

std::vector<Mission> missions();  // all of them, also claimed ones
int missionReddotCheck();         // missions that wait for dice or have brought a reward

inline Window MissionBoardPopup{Lasts::screen};  // the mission that dice are chosen for
void ShowMissionBoardPopup(const Mission& mission);
void SelectSupportHero();  // the own dice, to look at

}  // namespace ProcessButton
