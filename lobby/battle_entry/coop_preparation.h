// Before a co-op battle: the dice of the week, which pay more keys, and the deck that is changed for them. A friend's
// invitation shows the deck in the same way.
#pragma once
#include "engine/state.h"
#include "lobby/shell/windows.h"

namespace ProcessButton {

inline PerScene<std::vector<int>> buffPickList;     // the kinds of this week
void ShowBuffPick(std::string_view BuffData);       // takes them from the server and fills the preparation
int64_t getweekEndDay();                            // the coming Sunday night, on the device's clock

void ShowMyDice(int currentSelectDeck);             // a deck page, 1 to 3, in the preparation
void ShowMyDice_Friend(int currentSelectDeck);      // and in the invitation
void ChangeDeck(int index);                         // switches to that page
void ChangeDeck_Friend(int index);
void redrawDeck();                                  // a die was changed: shows the deck, and what is left to choose from
void redrawDeck_Friend();

inline Window CollectionBoxObj{Until::page};        // owned dice to choose from
inline bool ChangeDice_Buff_Friend = false;         // for the invitation, not for the preparation
void OpenChangeDice_Buff();
void OpenChangeDice_Buff_Friend();

}  // namespace ProcessButton
