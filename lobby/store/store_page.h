#pragma once

namespace ProcessButton {

constexpr int offersOfTheDay = 3, goldForDiamonds = 5;  // tabs: rows of StoreTabTemplate
inline int selectStoreTab = offersOfTheDay;
void OnClickTopGoldAndDiaButton(int storeTabIndex);  // goes there, from wherever the player is

}  // namespace ProcessButton
