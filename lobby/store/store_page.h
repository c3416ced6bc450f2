// The lobby's store page: a strip of tabs (rows of StoreTabTemplate), and below it the goods of the open tab.
//
// Most tabs show a card for each row of StoreTemplate. Others draw themselves, in the .cpp of their feature.
// Any tab can have a red dot:
//
//   const StoreTabs tab{{.tab = vipPage, .draw = ShowVipPopUp, .dot = checkVIPRewardDot}};
#pragma once
#include "engine/node.h"
#include "engine/registry.h"

namespace ProcessButton {

struct StoreTab {
  int tab;
  void (*draw)(Node grid) = nullptr;  // replaces the grid's contents; (0, 0) is the upper left corner of a list 668 wide
  bool (*sells)() = nullptr;          // false hides the tab
  int (*dot)() = nullptr;             // number of free or new things in the tab
};
using StoreTabs = Entries<StoreTab>;

constexpr int starterPacks = 1, limitedOffer = 2, offersOfTheDay = 3, boxes = 4, diamondShop = 5, premiumPage = 6,
              market = 7, vipPage = 8, buffShop = 9;
void OnClickTopGoldAndDiaButton(int storeTabIndex);  // opens the store at this tab, from any page

}  // namespace ProcessButton
