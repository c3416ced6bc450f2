// Skins of dice: their pictures and their bonuses in battles.
#pragma once
#include "core/playerinfo.h"
#include "engine/node.h"
#include "wire/set_up.h"
#include "wire/skins.h"

namespace ProcessButton {

using wire::SkinDiceBuffType;
using wire::SkinStats;
using SkinRow = playerinfo::Row<playerinfo::ST_Inventory_SkinDice>;

void AddSkinDiceAllStat(SkinStats& stats, const SkinRow& skin);  // adds the values of an owned skin at its level
void AddLevelUpAllStat(SkinStats& stats, const SkinRow& skin);   // adds only the gains of its next level

std::array<int, 3> GetSkinDiceBattleStat(int diceIndex);  // of all skins of a kind: attack, attack in percent, speed
SkinStats GetSkinDiceAllStatInBattle();                   // of all skins that the player owns
wire::DeckSkins GetUserSkinDiceData();                    // of the five dice in the deck

int wearerOf(int skin);  // the first kind of dice that can wear it
std::string GetSkinDiceImage(int skinIndex);
void SetDiceImage(Node sprite, std::string_view name);
void SetSkinImage(Node sprite, std::string_view name);
void SettingSkinIcon(Node sprite, int skinIndex);
void showDie(Node sprite, int kind, int skin);  // skin 0: none
int tribeOf(int kind, int skin);                // a skin can change it; 0: toys, 1: nature

// Returns the kind and the skin of each die in the current deck.
std::string GetCurrentDeckSkinDatas(std::string_view split, std::string_view split2);

}  // namespace ProcessButton

namespace GameManager {

// These two take an owned die and consider the skin that it wears.
void SetSkinDiceIcon(Node sprite, int diceIndex);
int GetSkinTribe(int diceIndex);

}  // namespace GameManager
