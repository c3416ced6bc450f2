// Lessons that are given once each, when what they are about becomes useful.
#pragma once

namespace ProcessButton {

void PlayTutorialCastleEvent();  // when it has its turn; the first time that the player's class or runes bring it on
void explainRunes();             // the screen of runes has opened
void EquipRuneComplate();        // and they are in

}  // namespace ProcessButton
