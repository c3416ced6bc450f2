// Lessons that are shown only once, each when its subject becomes useful.
#pragma once

namespace ProcessButton {

void PlayTutorialCastleEvent();  // shows the castle lesson if it is due, once the lobby is free
void explainRunes();             // after the rune screen has opened
void EquipRuneComplate();        // after the player has equipped runes

}  // namespace ProcessButton
