#include "castle.h"

#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "engine/format.h"

using namespace GameDataManager;

namespace ProcessButton {
namespace {

// Calls with each reached level's row and the row of the buff that it adds.
template <class F>
void eachBuff(std::string_view castle, int level, F&& call) {
  using enum CastleEnchant_;
  for (int row = 1; row < rows(Table::CastleEnchant) && !cell(id, row).empty(); ++row)
    if (cell(castletype, row) == castle && number(grade, row) <= level)
      if (const auto buff = readInt(cell(bufftype, row))) call(row, *buff);
}

}  // namespace

std::map<int, int> getCastleBuff(std::string_view castle, int level) {
  std::map<int, int> buffs;
  eachBuff(castle, level, [&](int row, int buff) {
    if (!cell(castleBuff_::index, buff).empty())
      buffs[number(castleBuff_::bufftype, buff) + 10 * number(castleBuff_::wave, buff)] += number(CastleEnchant_::buffvalue, row);
  });
  return buffs;
}

int addCastleBuff(std::string_view castle, int level) {
  int sum = 0;
  eachBuff(castle, level, [&](int row, int buff) {
    if (readInt(cell(castleBuff_::bufftype, buff)) == int(playerinfo::castleBuff::buff_attack))
      sum += number(CastleEnchant_::buffvalue, row);
  });
  return sum;
}

std::string CastleSpriteName(std::string_view castle, std::string_view castleLV) {
  using playerinfo::ST_characterdata_int;
  const auto own = castle == "0" ? ST_characterdata_int::castleLv : ST_characterdata_int::greatHallLv;
  const int level = castleLV.empty() ? int(playerinfo::Data_int[own]) : readInt(castleLV).value_or(0);
  if (const auto row = readInt(GetCastleEnchanceIndex(level, castle)); level > 0 && row)
    if (const auto sprite = cell(CastleEnchant_::sprite, *row); !sprite.empty()) return std::string(sprite);
  return castle == "0" ? "castle1" : "GreatHall1";
}

}  // namespace ProcessButton
