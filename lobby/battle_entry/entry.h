// Entering a battle with another player from the lobby. The first window offers a search and a room for a friend.
#pragma once
#include "engine/state.h"
#include "ui/windows.h"
#include "wire/fight.h"

namespace ProcessButton {

using wire::Fight;

inline PerLogin<int> selectedMakeRoomType{Fight::duel};  // the type of battle the player is entering
inline Window BattleSelectPopup{Lasts::page};            // the duel's first window, or the one for friends' rooms
inline Window Matchingobj{Lasts::page};                  // co-op's first window, or the search

// isClick: true for the lobby's button, false when the player returns from a search or a room.
void onclickpvpenter(bool isClick);
void onclickpveenter(bool isClick);  // needs a ticket; offers some if the player has none
void reopenEntry(int type);          // reopens the first window after a search or a room

void leaveEntry();       // tells the servers that the player has stopped preparing a battle
bool CheckHiddenHero();  // false, with a message, if a hidden hero in the deck has no battles left
bool lacksTicket(int type);

std::string entryWindow(std::string_view name, int type);  // the window's template for this type of battle

}  // namespace ProcessButton
