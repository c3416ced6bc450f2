// Frequent look-ups in the tables: names in the player's language, rows by their values, and lists made of many rows.
#pragma once
#include "game_data.h"

namespace GameDataManager {

// These return a cell. Names and descriptions are in the player's language.
std::string GetDiceTemplateData(int row, diceTemplate_ column);
std::string GetGoodsInfoTemplateData(int row, GoodsInfoTemplate_ column);
std::string GetBigRuneTemplateData(int row, BigRuneTemplate_ column);
std::string GetRuneTemplateData(int row, RuneTemplate_ column);
std::string GetBoxTemplateData(int row, boxTemplate_ column);
std::string GetGoldStoreTemplateData(int row, GoldStoreTemplate_ column);
std::string GetSpecialStoreTemplateData(int row, SpecialStoreTemplate_ column);
std::string GetHallOfFameTemplateData(int row, HallofFameTemplate_ column);
std::string GetStoreTabTemplateData(int row, StoreTabTemplate_ column);
std::string GetEventQuestTemplateData(int row, EventQuestTemplate_ column);
std::string GetRankingEventTemplateData(int row, EventRankingTemplate_ column);
std::string GetSkinDiceTemplateData(int row, SkinDiceTemplate_ column);

// These return the row with the price of a step, or 0 if there is none.
int GetUpgradeCostTemplateIndex(int grade, int diceClass);
int GetGuardianEnchanceIndex(int index, int evolution, int equipType);
int GetSkinEnhanceIndex(int skinGrade, int skinLevel);
int GetCastleEnchanceIndex(int level, int castle);

std::string gettypestringbyindex(int index);
std::string gettargetstringbyindex(int index);
std::string getgradestringbyindex(int index);
std::string_view getgradecolorstringbyindex(int grade);  // as markup for labels: "[009BFF]"

// The mastery tree.
struct MasteryData {
  std::string Name, Name_Key, MasteryIcon, MasteryDesc_Key;
  int MaxPoint, MasteryLine, MasteryType, MasteryValue, LimiteCritical;
};
const std::vector<std::vector<MasteryData>>& MasterFullListData();  // in groups that open at the same critical damage
int GetMasteryNextCombatPower(int64_t highCombatPower);             // needed for the next point; 0 if there is none

int64_t getCoopCard(int stages);  // the keys that co-op pays for these stages

std::vector<int> GetUserTrophyRewardTemplate();  // the rows of this season's trophy road

}  // namespace GameDataManager
