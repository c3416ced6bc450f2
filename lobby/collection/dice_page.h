// The lobby's dice page. Below the deck lie three lists under their tabs: dice, awakened ones and skins, each in an order
// that the player chose.
#pragma once
#include "core/playerinfo.h"
#include "engine/node.h"
#include "engine/state.h"

namespace GameManager {

enum class tagDiceSetting { TAB_ALL, TAB_AWAKE, TAB_SKIN };
enum class tagDiceSettingSortType {  // kept on the device by number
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
void UpdateDicesetting();      // draws all of it anew
void UpdateRunePage();         // the number of the runes' page, and their red dot
void UpdateDicesettingPage();  // the open list alone
void SetDicesettingReddot(tagDiceSetting tab, bool on);

// The keys of the inventories in the chosen order.
std::vector<int> sortedDice();
std::vector<int> sortedSkins();

}  // namespace GameManager
