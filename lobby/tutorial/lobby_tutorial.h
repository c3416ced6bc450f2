// Guides new players from their first battle through the lobby to the next ones. The server stores their progress.
#pragma once

namespace ProcessButton {

void TutorialChangeUI();  // prepares the lobby's page: shows only the buttons that the player has learnt
bool isLessonOpen();      // true while a lesson, or a window that comes before lessons, is open
// Calls `open` once the player is in the lobby and nothing else is open or queued.
void runWhenLobbyIsFree(void (*open)());

}  // namespace ProcessButton
