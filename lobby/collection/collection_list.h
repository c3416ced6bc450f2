// The lists of the dice page.
#pragma once

namespace GameManager {

void UpdateDicesettingAll();    // all dice
void UpdateDicesettingAwake();  // dice with an awakened form
void UpdateDicesettingSkin();   // skins

}  // namespace GameManager
