// A queue of pop-ups that wait until the lobby is free. They open one after the other: closing one must open the next. When
// the player leaves the lobby, only those marked as news stay queued, because nothing else tells the player about them.
//
// Order when the player enters the lobby: first this queue, with what the player has achieved. Then lessons, as soon as
// nothing covers the lobby (runWhenLobbyIsFree). Last the offers, which look for a free moment once a second (DailyPopups).
#pragma once

namespace ProcessButton {

void AddListPopupInLobby(std::function<void()> open, bool first = false, bool isNews = false);
void SetIsEventPopup();       // opens the next one as soon as nothing is in the way
void OpenListPopupInLobby();  // opens the next one now or, if a battle or a window is in the way, afterwards
bool lobbyIsCovered();        // true if a window or the menu is open: nothing may open above it by itself
bool hasPendingPopups();      // true if pop-ups are queued, goods are flying or an act is opening

}  // namespace ProcessButton
