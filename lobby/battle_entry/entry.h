// The way from the lobby into a battle with another player. Its first window offers a search and a room for a friend.
#pragma once
#include "engine/state.h"
#include "ui/windows.h"
#include "wire/fight.h"

namespace ProcessButton {

using wire::Fight;

inline PerLogin<int> selectedMakeRoomType{Fight::duel};  // what the player is entering
inline Window BattleSelectPopup{Lasts::page};            // the open window of the entry
inline Window Matchingobj{Lasts::page};                  // co-op's first one, or that of the search

// isClick: by the lobby's button, not on the way back from a search or a room.
void onclickpvpenter(bool isClick);
void onclickpveenter(bool isClick);  // costs a ticket: without one they are offered for diamonds
void enterAgain(int type);           // the same on the way back

void leaveEntry();       // tells the servers that no battle is being prepared any more
bool CheckHiddenHero();  // may the deck enter a battle? What forbids it is shown
bool lacksTicket(int type);

std::string entryWindow(std::string_view name, int type);  // its template: duel and co-op have their own

}  // namespace ProcessButton
