// Covers the screen while something is being prepared.
#pragma once
#include "battle/frame/battle_frame.h"
#include "ui/windows.h"

namespace ProcessButton {

inline Window LoadingObj{Lasts::screen};  // the cover, while it is shown

void showLoadingBar(Ref<BattleFrame> battle);  // with a gauge that is full when the battle is ready; then it begins
void showLoadingBar(float waitingTime);        // for so long

}  // namespace ProcessButton
