// The red dots on the lobby's buttons: how much is new or can be claimed behind each. Small buttons and the menu's entries
// say theirs themselves (lobby_buttons.h).
#pragma once
#include "engine/node.h"
#include "engine/registry.h"
#include "wire/red_dot.h"

namespace ProcessButton {

using wire::RedDot;

// Where a count is seen; "Label" in it shows the number.
//
//   const RedDotSigns signs{{"DiceLobbyMenu/BtnStoreOff/Notice", RedDot::store}};
struct RedDotSign {
  std::string_view path;  // below "base"
  RedDot which;
};
using RedDotSigns = Entries<RedDotSign>;

void showCount(Node dot, int count);     // hides it without one; as wide as its "Label" needs
int badge(RedDot which);                 // 0: nothing is new
void setBadge(RedDot which, int count);  // and draws it
void drawBadges();                       // all of them, where the lobby or its menu has just been built

void askForBadges();  // the server: something was claimed

}  // namespace ProcessButton
