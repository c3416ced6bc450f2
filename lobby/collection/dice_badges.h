// The marks on new dice and skins, and the red dots for new dice, upgrades and awakenings.
#pragma once
#include "engine/state.h"

namespace ProcessButton {

// New dice kinds and skins that the player hasn't looked at yet. The device stores both lists.
std::vector<int> newDice();
std::vector<int> newSkins();

// Store whether the player is looking at the list of dice or skins. Its new items lose their mark after the list was drawn
// for the player, or when the player leaves the page.
void SetDiceReddotUpdateNewFlag(bool isSeen);
void SetSkinReddotUpdateNewFlag(bool isSeen);
void DiceReddotUpdateNew();  // forgets the new items of the open list, if the player has seen it

inline PerLogin<bool> isDiceDotStale{true};  // something has changed since the red dots were drawn
int GetLevelUpDiceCount();                   // number of owned dice with enough cards to upgrade
void DiceReddotUpdate();                     // draws the red dots of the dice button and the page's three tabs
void OnClickDiceUpdateReddot();              // updates the button's red dot while one die is being upgraded

}  // namespace ProcessButton
