// The red dots on the lobby's buttons, with the number of new or claimable things behind each. Small buttons and menu
// entries set their own (lobby_buttons.h).
#pragma once
#include "engine/node.h"
#include "engine/registry.h"
#include "wire/red_dot.h"

namespace ProcessButton {

using wire::RedDot;

// Where a red dot is on the screen. Its child "Label" shows the number.
//
//   const RedDotSigns signs{{"DiceLobbyMenu/BtnStoreOff/Notice", RedDot::store}};
struct RedDotSign {
  std::string_view path;  // below "base"
  RedDot which;
};
using RedDotSigns = Entries<RedDotSign>;

void showCount(Node dot, int count);     // hides the dot if the count is 0; fits its width to the "Label"
int badge(RedDot which);                 // 0: nothing is new
void setBadge(RedDot which, int count);  // also redraws the dot
void drawBadges();                       // redraws all dots, after the lobby or its menu has been built

void askForBadges();  // asks the server for the counts again, such as after a claim

}  // namespace ProcessButton
