// Skins of dice: their pictures and what they add to battles.
#pragma once
#include "core/playerinfo.h"
#include "engine/node.h"
#include "wire/set_up.h"
#include "wire/skins.h"

namespace ProcessButton {

using wire::SkinDiceBuffType;
using wire::SkinStats;
using SkinRow = playerinfo::Row<playerinfo::ST_Inventory_SkinDice>;

void AddSkinDiceAllStat(SkinStats& stats, const SkinRow& skin);  // an owned skin at its level
void AddLevelUpAllStat(SkinStats& stats, const SkinRow& skin);   // and what its next level brings

// In battles
std::array<int, 3> GetSkinDiceBattleStat(int diceIndex);  // attack, attack in percent, speed: of all skins of that kind
SkinStats GetSkinDiceAllStatInBattle();                   // of all that are owned
wire::DeckSkins GetUserSkinDiceData();                    // of the five dice of the deck

int wearerOf(int skin);  // the first kind of dice that it fits
std::string GetSkinDiceImage(int skinIndex);
void SetDiceImage(Node sprite, std::string_view name);
void SetSkinImage(Node sprite, std::string_view name);
void SettingSkinIcon(Node sprite, int skinIndex);
void showDie(Node sprite, int kind, int skin);  // as it looks; without one: 0
int tribeOf(int kind, int skin);                // as it looks; 0: the castle's

// Dice kind and skin of the current deck's five slots.
std::string GetCurrentDeckSkinDatas(std::string_view split, std::string_view split2);

}  // namespace ProcessButton

namespace GameManager {

// An owned die as it looks now.
void SetSkinDiceIcon(Node sprite, int diceIndex);
int GetSkinTribe(int diceIndex);

}  // namespace GameManager
