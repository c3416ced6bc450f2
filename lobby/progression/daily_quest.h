// The quests of the day: their list, and the day's gauge with its boxes.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window diceQuest{Lasts::page};  // the open window, or none

void onclicklobbyquestbutton();  // opens it, or draws it anew
int dailyquestReddotCheck();     // quests and boxes that can be claimed

}  // namespace ProcessButton
