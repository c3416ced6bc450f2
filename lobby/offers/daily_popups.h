// Pop-ups that open by themselves when the player enters the lobby: one after another, and only while nothing else is open.
// A pop-up can offer "not again today", which silences it until midnight:
//
//   bool open() {
//     return canShowToday("FreePackage") && isOnSale() && (show(), showSilenceToggle(window, "FreePackage"), true);
//   }
//   const DailyPopups popup{{20, open}};
#pragma once
#include "engine/node.h"
#include "engine/registry.h"

namespace ProcessButton {

struct DailyPopup {
  int order;            // the lowest opens first
  bool (*open)();       // false: there is nothing to show today
  bool isOffer = true;  // newcomers don't see offers
};
using DailyPopups = Entries<DailyPopup>;

bool canShowToday(const std::string& name);
void showSilenceToggle(Node popup, const std::string& name, bool isTicked = false);  // shows the pop-up's "Toggle"

}  // namespace ProcessButton
