// The lists of the dice page.
#pragma once

namespace GameManager {

void UpdateDicesettingAll();    // all dice
void UpdateDicesettingAwake();  // those that awaken
void UpdateDicesettingSkin();   // skins

}  // namespace GameManager
