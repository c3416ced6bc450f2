// The lobby's store page: a strip of tabs (rows of StoreTabTemplate), and below it the goods of the open one.
//
// Most tabs show a card for each row of StoreTemplate. Others draw themselves, in the .cpp of their feature, whenever the
// page is drawn anew; so do red dots:
//
//   const StoreTabs tab{{.tab = vipPage, .draw = ShowVipPopUp, .dot = checkVIPRewardDot}};
#pragma once
#include "engine/node.h"
#include "engine/registry.h"

namespace ProcessButton {

struct StoreTab {
  int tab;
  void (*draw)(Node grid) = nullptr;  // in place of what is in it, at the upper left corner of a list 668 wide
  bool (*sells)() = nullptr;          // false: the tab is left out just now
  int (*dot)() = nullptr;             // how much is free there or new
};
using StoreTabs = Entries<StoreTab>;

constexpr int starterPacks = 1, limitedOffer = 2, offersOfTheDay = 3, boxes = 4, diamondShop = 5, premiumPage = 6,
              market = 7, vipPage = 8, buffShop = 9;
void OnClickTopGoldAndDiaButton(int storeTabIndex);  // opens a tab, from wherever the player is

}  // namespace ProcessButton
