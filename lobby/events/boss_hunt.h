// The hunt for the boss of the week: how far the player has come, and what its goals pay.
#pragma once

namespace ProcessButton {

void OpenBossEventPopUp();
void showBossEntry();  // on the page of events

}  // namespace ProcessButton
