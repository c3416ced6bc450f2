#include "mastery.h"

#include "engine/format.h"
#include "record.h"

namespace wire {

using namespace columns;

int64_t masteryPoints(const Tables& tables, int64_t highCombatPower, int64_t vip) {
  int64_t points = tables.number(vip_::BenefitValue7, int(vip));
  for (int row = 1; row <= tables.rows(Table::MasteryPointTemplate); ++row) {
    const std::string_view needed = tables.cell(MasteryPointTemplate_::NeedCombatPower, row);
    points += !needed.empty() && highCombatPower >= parseLong(needed);
  }
  return points;
}

int64_t masteryPointsSpent(std::string_view masteries) {
  int64_t points = 0;
  for (const auto line : record::list(masteries, '#')) points += std::ranges::count(line, '&') + 1;
  return points;
}

}  // namespace wire
