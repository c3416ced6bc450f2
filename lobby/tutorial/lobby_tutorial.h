// Leads a new player from the first battle through the lobby to the next ones. The server knows how far they have come.
#pragma once

namespace ProcessButton {

void TutorialChangeUI();           // the lobby's page opens: it has as many buttons as the player has learnt
bool isExplaining();               // the player reads, or has something open that comes first
void whenFree(void (*explain)());  // once they are in the lobby and have seen what there was to see

}  // namespace ProcessButton
