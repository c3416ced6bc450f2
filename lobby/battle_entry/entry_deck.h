// The deck in the windows before a battle, co-op's preparation and a friend's invitation, and the box of owned dice with
// which it is changed there.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window CollectionBoxObj{Lasts::page};  // owned dice to choose from

// That page of decks, 1 to 3.
void ShowMyDice_Coop(int page);
void ShowMyDice_Friend(int page);

// The same, and the player uses it from now on.
void ChangeDeck(int page);
void ChangeDeck_Friend(int page);

void redrawDeck_Friend();  // a die was changed

void drawDie(Node place, int kind);

}  // namespace ProcessButton
