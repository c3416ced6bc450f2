#include "runes.h"

#include "engine/format.h"

namespace wire {
namespace {

using namespace columns;

std::vector<int> smallOnes(std::string_view group) {
  std::vector<int> runes;
  const auto places = split(group, '#');
  for (size_t i = 1; i < places.size(); ++i)
    if (const int rune = readInt(places[i]).value_or(0)) runes.push_back(rune);
  return runes;
}

}  // namespace

std::array<int, 3> runeBonus(const Tables& tables, std::string_view group) {
  using enum RuneTemplate_;
  constexpr std::array columns{Attack, Critical, Speed};
  std::array<int, 3> bonus{};
  for (const int rune : smallOnes(group)) {
    const auto kind = size_t(tables.number(Type2, rune) % 3);
    bonus[kind] += int(tables.number(columns[kind], rune));
  }
  return bonus;
}

int64_t runesForSkills(const Tables& tables, std::string_view group, int bigRune) {
  const auto byGrade = [&](systemDataTemplateID_ lowest, Column gradeOf, int rune) {
    const std::string_view grade = tables.cell(gradeOf, rune);
    return grade.empty() ? 0 : tables.number(systemDataTemplateID_(int(lowest) + parseInt(grade)), 1);
  };
  int64_t sum = byGrade(systemDataTemplateID_::BigRuneSpecialSkillAdd1, BigRuneTemplate_::Grade, bigRune);
  for (const int rune : smallOnes(group))
    sum += byGrade(systemDataTemplateID_::normalRuneSpecialSkillAdd1, RuneTemplate_::Grade, rune);
  return sum;
}

void addBuffs(RuneBuffs& buffs, const Tables& tables, int bigRune, int level) {
  using enum BigRuneTemplate_;
  for (const BigRuneTemplate_ column : {BuffType1, BuffType2, BuffType3})
    buffs.push_back({int(tables.number(column, bigRune)), level});
}

}  // namespace wire
