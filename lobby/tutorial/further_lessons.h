// Lessons that are given once each, when what they are about becomes useful.
#pragma once

namespace ProcessButton {

void PlayTutorialCastleEvent();  // the player's class has risen: there is something to build with, and it waits for its turn
void explainRunes();             // the screen of runes has opened
void EquipRuneComplate();        // and they are in

}  // namespace ProcessButton
