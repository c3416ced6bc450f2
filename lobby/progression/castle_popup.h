// The window of the chosen castle, where it grows.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window CastleHallPopUpObj{Lasts::page};
void OnClickCastlePopUp();  // opens it

inline Window EvolveBenefitPopUpObj{Lasts::page};
void getCastleBuffText_ALL(int type);  // what each of its levels brings
void ShowCastleEvolutionInfo();        // the idle gold that both castles earn together

}  // namespace ProcessButton
