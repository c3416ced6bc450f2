// Popups that wait until the lobby is free. They open one after the other: whoever closes one opens the next. When
// the player leaves the lobby, only news go on waiting: what nobody tells them again.
//
// Which greets first? These, which tell what the player has achieved (AddListPopupInLobby). Then lessons, as soon as nothing
// covers the lobby (whenFree), and last the offers, which look for a free moment once a second (DailyPopups).
#pragma once

namespace ProcessButton {

void AddListPopupInLobby(std::function<void()> open, bool first = false, bool isNews = false);
void SetIsEventPopup();       // has them opened as soon as no battle and no class popup is in the way
void OpenListPopupInLobby();  // the next one now, if nothing is in the way
bool lobbyIsCovered();        // by a window or the menu: nothing opens above them by itself
bool popupsWait();            // or the player still watches: goods fly, an act opens

}  // namespace ProcessButton
