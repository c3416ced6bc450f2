// Pop-ups that lead to the shop when the player has too little gold or too few diamonds.
#pragma once
#include "engine/state.h"
#include "ui/windows.h"

namespace ProcessButton {

void OnClickGoldMovePage();
void OnClickDiaMovePage();

inline Window notEnoughBtuObj{Lasts::page};   // the open "not enough diamonds" pop-up, or none
inline PerLogin<std::string> Lastpricevalue;  // diamond price of the last purchase the player tried, or empty

}  // namespace ProcessButton
