#pragma once
#include "offers.h"

namespace ProcessButton {

constexpr int offersOfTheDay = 3, goldForDiamonds = 5;  // tabs: rows of StoreTabTemplate
void OnClickTopGoldAndDiaButton(int storeTabIndex);     // goes there, from wherever the player is

void OnClickOneSaleInfo(const Offer& offer);  // what it is and what it costs; free things are simply taken

}  // namespace ProcessButton
