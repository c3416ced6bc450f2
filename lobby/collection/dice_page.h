// The lobby's dice page. Below the deck, it has three tabs: dice, awakenings and skins. The player chooses the order of each
// list.
#pragma once
#include "core/playerinfo.h"
#include "engine/node.h"
#include "engine/state.h"

namespace GameManager {

enum class tagDiceSetting { TAB_ALL, TAB_AWAKE, TAB_SKIN };
enum class tagDiceSettingSortType {  // the device stores these numbers, so they must stay
  GRADE,
  LEVEL,
  LEVEL_ABLE,
  AWAKE_USE,
  AWAKE_ABLE,
  SKIN_DATE_GET,
  SKIN_DATE_NEWUPDATE,
  SKIN_GRADE,
  SKIN_DATE_LEVELABLE,
  BASIC,
};
inline PerLogin<tagDiceSetting> SelectedDicesettingTab;
inline PerLogin<tagDiceSettingSortType> SelectedDicesettingSortType;
inline PerLogin<bool> isDescending{true};

Node dicePage();               // none while the lobby isn't there
void UpdateDicesetting();      // redraws the whole page
void updateRunePage();         // redraws the runes' page number and red dot
void UpdateDicesettingPage();  // redraws only the open list
void SetDicesettingReddot(tagDiceSetting tab, bool on);

// Return the keys of the player's dice or skins in the chosen order.
std::vector<int> sortedDice();
std::vector<int> sortedSkins();

}  // namespace GameManager
