// Skins: other looks of dice, which strengthen those who wear them and all other dice a little.
#pragma once
#include "core/skin_data.h"
#include "dice_cards.h"
#include "ui/windows.h"

namespace GameManager {

bool isListed(int skin);                                               // shown to players at all
Progress skinProgress(int skin);                                       // of an owned one
Node addSkinCard(Node list, std::string_view templateName, int skin);  // of one that the player has
void drawSkin(Node card, int skin, const char* name);                  // picture, name and tribe
void colorSkinCard(Node card, int skin);                               // by its grade

}  // namespace GameManager

namespace ProcessButton {

// A kind of bonus as players see it: "12.5%", plain points or whole percent, and what is to come in green.
struct SkinBonus {
  const char *icon, *title;
};
SkinBonus skinBonus(SkinDiceBuffType type);
std::string bonusText(SkinDiceBuffType type, int value, bool isPlainAttack, int gain = 0);
bool isPlainAttack(int skin);
std::array<SkinDiceBuffType, 2> bonusesForAll(int skin);  // critical hits and special skills, or the dice of a tribe

inline Window SkinDiceObj{Lasts::page};  // the open page: all looks of a die

// Opens it for an owned die, or for a kind that the player doesn't have (key 0). Look 0: what the die wears now.
void SetSkinDicePage(int kind, int key, int look);

}  // namespace ProcessButton
