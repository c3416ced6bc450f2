// Before a co-op battle: the dice of the week, which pay more keys, and the deck that is changed for them. A friend's
// invitation shows the deck in the same way.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

void ShowBuffPick(std::string_view BuffData);  // takes them from the server and fills the preparation
int64_t getweekEndDay();                       // the coming Sunday night, on the device's clock

void ChangeDeck(int page);         // the preparation switches to that one, 1 to 3
void ShowMyDice_Friend(int page);  // the same in an invitation
void ChangeDeck_Friend(int page);
void redrawDeck_Friend();  // a die was changed

inline Window CollectionBoxObj{Until::page};  // owned dice to choose from

}  // namespace ProcessButton
