#include "rune_bonus.h"

#include "core/game_data.h"
#include "core/playerinfo.h"
#include "engine/format.h"

using namespace GameDataManager;

namespace {

bool empty(std::string_view place) { return place.empty() || place == "0"; }

float skillPercent(systemDataTemplateID_ firstGrade, std::string_view grade) {
  const int at = readInt(grade).value_or(-1);
  return at < 0 || at > 5 ? 0 : parseFloat(cell(systemDataTemplateID_(int(firstGrade) + at), 1));
}

}  // namespace

void ProcessButton::SetRunePlaneBonusStat_Type(std::string_view group, int& attack, int& critical, int& speed) {
  const auto places = split(group, '#');
  for (size_t i = 1; i < places.size(); ++i) {
    if (empty(places[i])) continue;
    const int row = parseInt(places[i]);
    switch (number(RuneTemplate_::Type2, row) % 3) {
      case 0: attack += number(RuneTemplate_::Attack, row); break;
      case 1: critical += number(RuneTemplate_::Critical, row); break;
      case 2: speed += number(RuneTemplate_::Speed, row); break;
    }
  }
}

float ProcessButton::shareOfBuff(int row, int level) {
  using enum BigRuneBuffTypeTemplate_;
  const float base = float(number(BuffValue1, row)) / 10000;
  return base + base * (float(level * number(BuffLvAddValue1, row)) / 10000);
}

float ProcessButton::getRuneSpecialSkillAddDamagePercent(std::string_view group) {
  float sum = 0;
  const auto places = split(group, '#');
  for (size_t i = 0; i < places.size(); ++i) {
    if (empty(places[i])) continue;
    const int key = parseInt(places[i]);
    if (i > 0) {
      sum += skillPercent(systemDataTemplateID_::normalRuneSpecialSkillAdd1, cell(RuneTemplate_::Grade, key));
    } else if (const auto* rune = playerinfo::inventory_BigRune.find(key)) {
      const int row = parseInt((*rune)[playerinfo::ST_Inventory_BigRune::id]);
      sum += skillPercent(systemDataTemplateID_::BigRuneSpecialSkillAdd1, cell(BigRuneTemplate_::Grade, row));
    }
  }
  return sum / 100;
}
