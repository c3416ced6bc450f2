// What is new in the collection and what can be done there: the marks on new dice and skins, and the red dot of the
// lobby's dice button.
#pragma once
#include "engine/state.h"

namespace ProcessButton {

// What the player has not looked at since it came, over restarts: kinds of dice, and skins.
std::vector<int> newDice();
std::vector<int> newSkins();

// Their marks go as soon as their list was drawn for the player, or when the page is left.
void SetDiceReddotUpdateNewFlag(bool isSeen);
void SetSkinReddotUpdateNewFlag(bool isSeen);
void DiceReddotUpdateNew();  // forgets what was seen and whose list is open

inline PerLogin<bool> isDiceDotStale{true};  // something has changed since the red dots were drawn
int GetLevelUpDiceCount();                   // owned dice that have cards enough
void DiceReddotUpdate();                     // draws the red dots: of the button and of the page's three tabs
void OnClickDiceUpdateReddot();              // the same when one of them is being upgraded

}  // namespace ProcessButton
