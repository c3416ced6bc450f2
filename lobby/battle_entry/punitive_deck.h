// The decks for the punitive war: the end of a co-op battle saves its board in one of three places, and one of them goes to
// war.
#pragma once
#include "battle/saved_deck.h"
#include "ui/windows.h"

namespace ProcessButton {

// The open list; the question before a deck is replaced.
inline Window punitiveDeckSetting{Lasts::screen}, punitiveDeckChangePopup{Lasts::screen};

void OpnePunitiveDeckSetting(Ref<player> myPlayer = {});  // whose board can be saved; none in the lobby

}  // namespace ProcessButton
