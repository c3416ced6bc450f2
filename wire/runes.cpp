#include "runes.h"

#include "engine/format.h"

namespace wire {
namespace {

using namespace columns;

std::vector<int> smallRunes(std::string_view group) {
  std::vector<int> runes;
  const auto places = split(group, '#');
  for (size_t i = 1; i < places.size(); ++i)
    if (const int rune = readInt(places[i]).value_or(0)) runes.push_back(rune);
  return runes;
}

}  // namespace

std::optional<RuneWork> fusionCost(const Tables& tables, bool isBig, int64_t grade, int64_t runes) {
  using enum RuneComposeTemaplate_;
  const int row = tables.rowWith({{type, isBig}, {Grade, grade}});
  if (row == 0 || grade >= tables.number(systemDataTemplateID_::runecomposegrade, isBig ? 3 : 1)) return {};
  const int64_t gold = tables.number(NeedGold, row), stones = tables.number(NeedComposeStone, row);
  constexpr int64_t maxChance = 10'000;
  if (isBig) return RuneWork{gold, stones, maxChance};
  const int64_t extraRunes = std::max<int64_t>(runes - minRunesToFuse, 0);
  const int64_t chance =
      tables.number(Rate, row) + tables.number(AddComposeStoneRate, row) + extraRunes * tables.number(AddRuneRate, row);
  return RuneWork{gold + extraRunes * tables.number(AddGold, row), stones, std::min(chance, maxChance)};
}

std::optional<RuneWork> enhancementCost(const Tables& tables, int64_t grade, int64_t level) {
  using enum BigRuneEnhanceTemaplate_;
  if (level >= tables.number(systemDataTemplateID_::runecomposegrade, 2)) return {};
  const int row = tables.rowWith({{Grade, grade}, {Level, level}});
  return RuneWork{tables.number(NeedGold, row), 0, tables.number(Rate, row)};
}

std::array<int, 3> runeBonus(const Tables& tables, std::string_view group) {
  using enum RuneTemplate_;
  constexpr std::array columns{Attack, Critical, Speed};
  std::array<int, 3> bonus{};
  for (const int rune : smallRunes(group)) {
    const auto kind = size_t(tables.number(Type2, rune) % 3);
    bonus[kind] += int(tables.number(columns[kind], rune));
  }
  return bonus;
}

float runesForSkills(const Tables& tables, std::string_view group, int bigRune) {
  const auto byGrade = [&](systemDataTemplateID_ lowest, Column gradeOf, int rune) {
    const std::string_view grade = tables.cell(gradeOf, rune);
    return grade.empty() ? 0 : readFloat(tables.cell(systemDataTemplateID_(int(lowest) + parseInt(grade)), 1)).value_or(0);
  };
  float sum = byGrade(systemDataTemplateID_::BigRuneSpecialSkillAdd1, BigRuneTemplate_::Grade, bigRune);
  for (const int rune : smallRunes(group))
    sum += byGrade(systemDataTemplateID_::normalRuneSpecialSkillAdd1, RuneTemplate_::Grade, rune);
  return sum;
}

void addBuffs(RuneBuffs& buffs, const Tables& tables, int bigRune, int level) {
  using enum BigRuneTemplate_;
  for (const BigRuneTemplate_ column : {BuffType1, BuffType2, BuffType3})
    buffs.push_back({int(tables.number(column, bigRune)), level});
}

}  // namespace wire
