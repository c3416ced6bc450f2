// Covers the screen while something is being prepared.
#pragma once
#include "battle/frame/battle_frame.h"
#include "ui/windows.h"

namespace ProcessButton {

inline Window LoadingObj{Lasts::screen};  // the cover, while it is shown

void showLoadingBar(Ref<BattleFrame> battle);  // with a progress bar; starts the battle when it is ready
void showLoadingBar(float waitingTime);        // for that many seconds

}  // namespace ProcessButton
