// The player's deck in two windows: co-op's preparation and a friend's invitation. In both, the player can swap its dice
// for others from a box of owned dice.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window CollectionBoxObj{Lasts::page};  // the open box of owned dice

// Show a page of the deck, 1 to 3.
void ShowMyDice_Coop(int page);
void ShowMyDice_Friend(int page);

// Show a page and make it the player's current deck.
void ChangeDeck(int page);
void ChangeDeck_Friend(int page);

void redrawDeck_Friend();  // after a swap

void drawDie(Node place, int kind);

}  // namespace ProcessButton
