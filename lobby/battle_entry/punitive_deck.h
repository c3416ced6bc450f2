// The decks for the punitive war. After a co-op battle, the player can save its board in one of three places. One of the
// saved decks is chosen for the war.
#pragma once
#include "battle/saved_deck.h"
#include "ui/windows.h"

namespace ProcessButton {

// The open list, and the comparison before a deck is replaced.
inline Window punitiveDeckSetting{Lasts::screen}, punitiveDeckChangePopup{Lasts::screen};

void OpnePunitiveDeckSetting(Ref<player> myPlayer = {});  // player whose board can be saved; none in the lobby

}  // namespace ProcessButton
