// The player can't pay: the way to the shop.
#pragma once
#include "engine/state.h"
#include "ui/windows.h"

namespace ProcessButton {

void OnClickGoldMovePage();
void OnClickDiaMovePage();

inline Window notEnoughBtuObj{Lasts::page};   // the box that says that diamonds are missing, or none
inline PerLogin<std::string> Lastpricevalue;  // diamonds for buying the last thing again; empty: it can't be

}  // namespace ProcessButton
