// Skins: other looks for dice. An owned skin strengthens the die that it is for and, a little, all dice.
#pragma once
#include "core/skin_data.h"
#include "dice_cards.h"
#include "ui/windows.h"

namespace GameManager {

bool isListed(int skin);                                               // shown to players at all
Progress skinProgress(int skin);                                       // owned skins only
Node addSkinCard(Node list, std::string_view templateName, int skin);  // owned skins only
void drawSkin(Node card, int skin, const char* name);                  // picture, name and tribe
void colorSkinCard(Node card, int skin);                               // by the skin's grade

}  // namespace GameManager

namespace ProcessButton {

// How players see a kind of bonus: its icon and title, and its value, such as "12.5%". `gain` follows the value in green.
struct SkinBonus {
  const char *icon, *title;
};
SkinBonus skinBonus(SkinDiceBuffType type);
std::string bonusText(SkinDiceBuffType type, int value, bool isPlainAttack, int gain = 0);
bool isPlainAttack(int skin);
// Returns the bonuses that are not only for the skin's own die: critical hits and special skills, or a tribe's attack and
// speed.
std::array<SkinDiceBuffType, 2> bonusesForAll(int skin);

inline Window SkinDiceObj{Lasts::page};  // the open page: all looks of a die

// Opens the page for an owned die, or for a kind that the player doesn't have (key 0). look: the skin selected at first;
// 0: the one that the die wears.
void SetSkinDicePage(int kind, int key, int look);

}  // namespace ProcessButton
