// The daily quests: their list, and the gauge of the day's points with its boxes.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window diceQuest{Lasts::page};  // the open window, or none

void onclicklobbyquestbutton();  // opens the window, or redraws it
int dailyquestReddotCheck();     // number of quests and boxes that can be claimed

}  // namespace ProcessButton
