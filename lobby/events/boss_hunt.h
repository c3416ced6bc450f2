// The hunt for the boss of the week: the player's progress and the rewards of its goals.
#pragma once

namespace ProcessButton {

void OpenBossEventPopUp();
void showBossEntry();  // draws the hunt's entry on the events page

}  // namespace ProcessButton
