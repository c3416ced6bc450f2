// Popups that open by themselves when the player comes into the lobby: one after the other, and only while nothing else is
// open. Who offers "not again today" isn't disturbed before midnight:
//
//   bool open() { return isWantedToday("FreePackage") && runs() && (show(), offerSilence(window, "FreePackage"), true); }
//   const DailyPopups popup{{20, open}};
#pragma once
#include "engine/node.h"
#include "engine/registry.h"

namespace ProcessButton {

struct DailyPopup {
  int place;          // small ones come first
  bool (*open)();     // false: there is nothing to show today
  bool sells = true;  // so newcomers are spared it
};
using DailyPopups = Entries<DailyPopup>;

bool isWantedToday(const std::string& name);
void offerSilence(Node popup, const std::string& name, bool ticked = false);  // shows its "Toggle"

}  // namespace ProcessButton
