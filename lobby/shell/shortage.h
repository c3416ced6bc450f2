// The player can't pay: the way to the shop.
#pragma once
#include "engine/actions.h"
#include "engine/state.h"
#include "ui/windows.h"

namespace ProcessButton {

void OnClickGoldMovePage();
void OnClickDiaMovePage();

inline Window notEnoughBtuObj{Lasts::page};   // the box that says that diamonds are missing, or none
inline Actions onMoreDiamonds;                // they were bought: what was too dear may not be any more
inline PerLogin<std::string> Lastpricevalue;  // diamonds for buying the last thing again; empty: it can't be

}  // namespace ProcessButton
