// The window where the player upgrades the chosen castle.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window CastleHallPopUpObj{Lasts::page};
void OnClickCastlePopUp();  // opens the window

inline Window EvolveBenefitPopUpObj{Lasts::page};
void getCastleBuffText_ALL(int type);  // lists what each level of a castle brings
void ShowCastleEvolutionInfo();        // lists the idle gold that both castles earn together

}  // namespace ProcessButton
