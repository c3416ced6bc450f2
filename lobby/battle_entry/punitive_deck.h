// The decks for the punitive war: the end of a co-op battle saves its board in one of three places, and one of them goes to
// war.
#pragma once
#include "battle/saved_deck.h"

namespace ProcessButton {

inline Node punitiveDeckSetting, punitiveDeckChangePopup;             // the open list; the question before a deck is replaced
void OpnePunitiveDeckSetting(Ref<player> myPlayer, bool isCoop);      // whose board can be saved; none in the lobby

}  // namespace ProcessButton
