#include "game_data_lookups.h"

#include "engine/format.h"
#include "engine/state.h"
#include "playerinfo.h"
#include "text_manager.h"
#include "wire/battle_pay.h"

namespace GameDataManager {
namespace {

// Returns a cell. For the first column of a pair, returns the text whose key is in the second column.
template <class Column>
std::string read(int row, Column column, std::initializer_list<std::pair<Column, Column>> texts) {
  for (const auto& [asked, key] : texts)
    if (asked == column) return TextManager::GetString(cell(key, row));
  return std::string(cell(column, row));
}

template <class Column>
bool isPastEnd(Column index, int row) {  // true if the table ends before this row
  return row >= rows(*tableOf<Column>) || cell(index, row).empty() || cell(index, row) == "0";
}

std::vector<std::vector<MasteryData>> readMasteries() {
  using enum MasteryTemplate_;
  std::vector<std::vector<MasteryData>> groups;
  for (int row = 1, last = 0; !isPastEnd(Index, row); ++row) {
    const int opens = number(OpenCriDmg, row);
    if (groups.empty() || (opens != last && last != 0)) groups.emplace_back();
    last = opens;
    groups.back().push_back({.Name = std::string(cell(Name, row)),
                             .Name_Key = std::string(cell(Name_Key, row)),
                             .MasteryIcon = std::string(cell(MasteryIcon, row)),
                             .MasteryDesc_Key = std::string(cell(MasteryDesc_Key, row)),
                             .MaxPoint = number(MaxPoint, row),
                             .MasteryLine = number(MasteryLine, row),
                             .MasteryType = number(MasteryType, row),
                             .MasteryValue = number(MasteryValue, row),
                             .LimiteCritical = opens});
  }
  return groups;
}

PerRun<std::optional<std::vector<std::vector<MasteryData>>>> masteryGroups;
const bool resets = (onLoad([] { masteryGroups->reset(); }), true);

}  // namespace

std::string GetDiceTemplateData(int row, diceTemplate_ column) {
  using enum diceTemplate_;
  return read(row, column,
              {{name, name_key}, {desc, desc}, {skill_desc, skill_desc}, {SpecailSkill_Desc, SpecailSkill_Desc}});
}
std::string GetGoodsInfoTemplateData(int row, GoodsInfoTemplate_ column) {
  using enum GoodsInfoTemplate_;
  return read(row, column, {{name, name_key}, {descKey, descKey}});
}
std::string GetBigRuneTemplateData(int row, BigRuneTemplate_ column) {
  using enum BigRuneTemplate_;
  return read(row, column, {{Name, Name_key}, {Desc, Desc}});
}
std::string GetRuneTemplateData(int row, RuneTemplate_ column) {
  return read(row, column, {{RuneTemplate_::Name, RuneTemplate_::Name_key}});
}
std::string GetBoxTemplateData(int row, boxTemplate_ column) {
  return read(row, column, {{boxTemplate_::name, boxTemplate_::name_key}});
}
std::string GetGoldStoreTemplateData(int row, GoldStoreTemplate_ column) {
  return read(row, column, {{GoldStoreTemplate_::name, GoldStoreTemplate_::name_key}});
}
std::string GetSpecialStoreTemplateData(int row, SpecialStoreTemplate_ column) {
  return read(row, column, {{SpecialStoreTemplate_::Name, SpecialStoreTemplate_::Name_Key}});
}
std::string GetHallOfFameTemplateData(int row, HallofFameTemplate_ column) {
  return read(row, column, {{HallofFameTemplate_::desc, HallofFameTemplate_::desc}});
}
std::string GetStoreTabTemplateData(int row, StoreTabTemplate_ column) {
  return read(row, column, {{StoreTabTemplate_::tabName, StoreTabTemplate_::tabName_key}});
}
std::string GetEventQuestTemplateData(int row, EventQuestTemplate_ column) {
  return read(row, column, {{EventQuestTemplate_::desc, EventQuestTemplate_::desc}});
}
std::string GetRankingEventTemplateData(int row, EventRankingTemplate_ column) {
  return read(row, column, {{EventRankingTemplate_::Title, EventRankingTemplate_::Title_Key}});
}
std::string GetSkinDiceTemplateData(int row, SkinDiceTemplate_ column) {
  return read(row, column, {{SkinDiceTemplate_::Name, SkinDiceTemplate_::NameKey}});
}

int GetUpgradeCostTemplateIndex(int grade, int diceClass) {
  return tables().rowWith({{upgradeCostTemplate_::Grade, grade}, {upgradeCostTemplate_::DiceClass, diceClass}});
}

int GetGuardianEnchanceIndex(int index, int evolution, int equipType) {
  using Column = GuardianEnchant_;
  return tables().rowWith({{Column::guardianIndex, index}, {Column::equipType, equipType}, {Column::evolution, evolution}});
}

int GetSkinEnhanceIndex(int skinGrade, int skinLevel) {
  return tables().rowWith({{SkinEnhanceTemplate_::Grade, skinGrade}, {SkinEnhanceTemplate_::Level, skinLevel}});
}

int GetCastleEnchanceIndex(int level, int castle) {
  return tables().rowWith({{CastleEnchant_::castletype, castle}, {CastleEnchant_::grade, level}});
}

std::string gettypestringbyindex(int index) { return TextManager::GetString("GD_DICE_TYPE" + std::to_string(index)); }
std::string gettargetstringbyindex(int index) { return TextManager::GetString("GD_DICE_TARGET" + std::to_string(index)); }
std::string getgradestringbyindex(int index) { return TextManager::GetString("GD_DICE_GRADE" + std::to_string(index)); }

std::string_view getgradecolorstringbyindex(int grade) {
  constexpr std::array<std::string_view, 5> colors{"[009BFF]", "[FF00FF]", "[FFFF00]", "[FFFFFF]", "[FF8A8A]"};
  return grade >= 2 && grade <= 6 ? colors[size_t(grade - 2)] : "[FFFFFF]";
}

const std::vector<std::vector<MasteryData>>& MasterFullListData() {
  if (!*masteryGroups) *masteryGroups = readMasteries();
  return **masteryGroups;
}

int GetMasteryNextCombatPower(int64_t highCombatPower) {
  using enum MasteryPointTemplate_;
  for (int row = 1; !isPastEnd(Index, row); ++row)
    if (const int needed = number(NeedCombatPower, row); needed > highCombatPower) return needed;
  return 0;
}

int64_t getCoopCard(int stages) {
  return wire::coopKeys(stages, cell(systemDataTemplateID_::coopSetting, 2), cell(systemDataTemplateID_::coopSetting, 3));
}

std::vector<int> GetUserTrophyRewardTemplate() {
  const auto season = split(playerinfo::Data_string[playerinfo::ST_characterdata_string::SeasonData], '#');
  const std::string_view group = season.size() > 6 && !season[6].empty() ? season[6] : "0";
  static PerRun<std::vector<int>> found;
  if (!readInt(group)) return *found;  // the season can't be read: use the rows found last
  found->clear();
  for (int row = 1; row < rows(Table::trophyRewardTemplate); ++row)
    if (cell(trophyReward_::group, row) == group) found->push_back(row);
  return *found;
}

}  // namespace GameDataManager
