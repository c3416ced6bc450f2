// Popups that open by themselves when the player enters the lobby: one after another, and only while nothing else is open.
// A popup can offer "not again today", which silences it until midnight:
//
//   bool open() { return isWantedToday("FreePackage") && runs() && (show(), offerSilence(window, "FreePackage"), true); }
//   const DailyPopups popup{{20, open}};
#pragma once
#include "engine/node.h"
#include "engine/registry.h"

namespace ProcessButton {

struct DailyPopup {
  int place;          // the lowest opens first
  bool (*open)();     // false: there is nothing to show today
  bool sells = true;  // true: an offer, which newcomers don't see
};
using DailyPopups = Entries<DailyPopup>;

bool isWantedToday(const std::string& name);
void offerSilence(Node popup, const std::string& name, bool ticked = false);  // shows the popup's "Toggle"

}  // namespace ProcessButton
