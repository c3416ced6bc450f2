// The game data: 78 tables in one text, "ignored|table|...|table|version", rows by &, cells by a comma.
#pragma once

namespace wire {

struct TableShape {
  const char* name;
  int rows, columns;
  bool kept = false;  // a reload leaves the rows that the new data doesn't have
};

// In the order of the text.
inline constexpr std::array<TableShape, 78> tableShapes{{
    {"DiceTemplate", 100, 231, true},
    {"MonsterTemplate", 100, 46, true},
    {"MonsterGeneratorTemplate", 100, 12, true},
    {"UpgradeCostTemplate", 200, 5},
    {"SystemDataTemplate", 200, 8, true},
    {"CriDmg_by_UpgradeTemplate", 100, 2, true},
    {"UserClassDataTemplate", 100, 8},
    {"DailyQuestRewardTemplate", 100, 12, true},
    {"GoodsInfoTemplate", 100, 18, true},
    {"StringTable_Dev", 1000, 4},
    {"StringTable_UI", 1000, 4},
    {"StringTable_System", 2000, 4},
    {"soundtemplate", 1000, 5},
    {"billingTemplate", 300, 21},
    {"boxTemplate", 400, 47},
    {"randomStoreTemplate", 100, 11},
    {"StoreTemplate", 100, 11},
    {"StoreTabTemplate", 50, 8},
    {"trophyRewardTemplate", 200, 11},
    {"guildlevel", 100, 4},
    {"guildstore", 100, 9},
    {"dailyQusetGageRewardTemplate", 50, 6},
    {"RuneTemplate", 100, 14},
    {"RuneComposeTemaplate", 20, 9},
    {"EmoticonTemplate", 50, 6},
    {"HallofFameTemplate", 200, 8},
    {"guildemblem", 100, 4},
    {"totalwarReward", 100, 14},
    {"SpecialSkillExpTemplate", 10, 8},
    {"MonsterHPBarTemaplate", 10, 21},
    {"BigRuneBuffTypeTemplate", 100, 10},
    {"randomtotalwarReward", 100, 14},
    {"GoldStoreTemplate", 50, 10},
    {"BigRuneTemplate", 100, 12},
    {"BigRuneEnhance", 50, 5},
    {"MissionStoreTemplate", 100, 10},
    {"EventQuestTemplate", 500, 11},
    {"EventRankingTemplate", 100, 12},
    {"EventRankingRewardTemplate", 500, 24},
    {"CastleEnchant", 300, 9},
    {"CombatPowerTemplate", 200, 5},
    {"castleBuff", 50, 4},
    {"RuneDecomposition", 20, 5},
    {"castleGold", 50, 4},
    {"GuideQuest", 50, 8},
    {"CompletePackage", 100, 24},
    {"WaveBalance", 50, 2},
    {"AI_MatchBalanace", 50, 7},
    {"SpawnOnRuneCorrect", 20, 2},
    {"UserAutoSetting", 10, 11},
    {"AddRewardTeamBattle", 10, 3},
    {"AccumulateBillingTemplate", 20, 6},
    {"AwakeHeroTemplate", 100, 5},
    {"GuardianTemplate", 100, 22},
    {"GuardianEnchant", 200, 14},
    {"PunitiveWarReward", 100, 8},
    {"PunitiveWarMonster", 10, 17},
    {"PunitiveWarStage", 200, 9},
    {"HiddenHeroCondition", 20, 12},
    {"DailyCharge", 500, 26},
    {"ContinueCharge", 500, 26},
    {"RewardBoardTemplate", 100, 15},
    {"RewardBoardLvTemplate", 100, 4},
    {"viptemplate", 50, 49},
    {"periodPackage", 50, 17},
    {"HiddenHeroSoul", 300, 8},
    {"SkinDiceTemplate", 300, 28},
    {"SkinDiceEnhanceTemplate", 100, 9},
    {"GuildChargeTemplate", 100, 16, true},
    {"SpecialStoreTemplate", 50, 11},
    {"SelectTemplate", 500, 7},
    {"FriendInviteTemplate", 200, 11},
    {"MasteryPointTemplate", 100, 2, true},
    {"MasteryTemplate", 100, 10, true},
    {"MasterySpecialTemplate", 50, 8, true},
    {"DailyStoreTemplate", 50, 7},
    {"CapsuleGacha", 50, 12},
    {"CapsuleGachaItem", 500, 8},
}};

using Row = std::vector<std::string>;
using Table = std::vector<Row>;  // row 0 lies outside the data

// Cells may hold any text but a vertical bar: they are escaped. Rows and columns that the game has no place for
// are left out and reported.
std::string writeGameData(const std::array<Table, tableShapes.size()>& tables, int version);

}  // namespace wire
