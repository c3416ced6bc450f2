/*
 * Joins the table of castle levels with the table of buffs to work out what a level gives: as sums
 * by kind and wave, as one attack sum, or as coloured text. These three go through forEachBuff and
 * differ in what they do with each pair of rows. The other functions take the player's current
 * level and look up the next step, its price or the image. Nothing is stored here, so a reload of
 * the tables or a new level shows up at the next call.
 */
#include "castle.h"

#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "wire/prices.h"

using namespace GameDataManager;

namespace ProcessButton {
namespace {

// Calls `call` for each level up to `level`, with the level's row and the row of its buff.
template <class F>
void forEachBuff(std::string_view castle, int level, F&& call) {
  using enum CastleEnchant_;
  // filledRows stops at the first empty id, so rows after a gap are not seen. A row whose bufftype
  // is not a number is skipped, but a grade that is not a number throws.
  for (const int row : filledRows(id))
    if (cell(castletype, row) == castle && number(grade, row) <= level)
      if (const auto buff = readInt(cell(bufftype, row))) call(row, *buff);
}

}  // namespace

std::map<int, int> getCastleBuff(std::string_view castle, int level) {
  std::map<int, int> buffs;
  forEachBuff(castle, level, [&](int row, int buff) {
    if (!cell(castleBuff_::index, buff).empty()) {
      // Buff type 3 in wave 20 gets the key 203. The sums are made in double and then limited to
      // the range of int, so large table values can't overflow.
      int& sum = buffs[saturate<int>(number(castleBuff_::bufftype, buff) + 10.0 * number(castleBuff_::wave, buff))];
      sum = saturate<int>(double(sum) + number(CastleEnchant_::buffvalue, row));
    }
  });
  return buffs;
}

std::string getCastleBuffText(std::string_view castle, int level, bool withNext) {
  constexpr int attack = int(playerinfo::castleBuff::buff_attack);
  struct Line {
    int buff, amount = 0, next = 0;
  };
  std::vector<Line> lines;
  // Buffs with the same description and wave share one line, even if they come from different
  // rows. The reference is valid only until the next new line, because the vector may move its
  // elements.
  const auto lineOf = [&](int buff) -> Line& {
    const auto same = [&](const Line& line) {
      return cell(castleBuff_::desc, line.buff) == cell(castleBuff_::desc, buff) &&
             cell(castleBuff_::wave, line.buff) == cell(castleBuff_::wave, buff);
    };
    const auto found = std::ranges::find_if(lines, same);
    return found == lines.end() ? lines.emplace_back(buff) : *found;
  };
  bool hasBase = false;
  // withNext counts as 0 or 1, so the rows of the next level are visited too; the callback tells
  // them apart by their grade.
  forEachBuff(castle, level + withNext, [&](int row, int buff) {
    if (cell(castleBuff_::index, buff).empty()) return;
    Line& line = lineOf(buff);
    const bool isWhole = readInt(cell(castleBuff_::wave, buff)).value_or(0) == 0;
    // The base attack is added once, to the first attack buff that has no wave. The exchange must
    // stay last in the condition: only a buff that passes the other two tests may use up the flag.
    if (isWhole && number(castleBuff_::bufftype, buff) == attack && !std::exchange(hasBase, true))
      line.amount += number(systemDataTemplateID_::caslteAttackDefault, parseInt(castle) + 1);
    (number(CastleEnchant_::grade, row) > level ? line.next : line.amount) += number(CastleEnchant_::buffvalue, row);
  });
  std::string text;
  for (const Line& line : lines) {
    // A line without a current amount exists only from the next level on and turns red. Otherwise
    // the gain follows in its own colour. Amounts are in hundredths: 1000 now and 250 more are
    // shown as 10 and 2.5.
    const bool isNew = line.amount == 0;
    std::string amount = toText(float(isNew ? line.next : line.amount) / 100);
    if (!isNew && line.next > 0) amount += "[4767C3] + (" + toText(float(line.next) / 100) + ")[-]";
    const std::string description =
        formatText(TextManager::GetString(cell(castleBuff_::desc, line.buff)), amount, cell(castleBuff_::wave, line.buff));
    text += (isNew ? "[EE3A52]" + description + "[-]" : description) + "\n";
  }
  return text;
}

int castleLevel(int type) {
  using playerinfo::ST_characterdata_int;
  return int(playerinfo::Data_int[type == 0 ? ST_characterdata_int::castleLv : ST_characterdata_int::greatHallLv]);
}

CastleStep nextCastleStep(int type) {
  using enum CastleEnchant_;
  // Row 0 means that there is no further level. The result then has price 0, but affordable stays
  // false because of isLast.
  const int next = wire::nextCastleLevel(tables(), type, castleLevel(type));
  if (next == 0) return {.isLast = true};
  const int material = number(materialtype, next);
  return {.isLast = false,
          .isEvolution = cell(isMax, next) == "1",
          .material = material,
          .owned = playerinfo::GetUserGoodsInfo(material),
          .price = number(materialvalue, next)};
}

bool isStillUseful(wire::goodsType goods) {
  const bool castle = !nextCastleStep(0).isLast, hall = !nextCastleStep(1).isLast;
  switch (goods) {
    case wire::goodsType::windEssence: return castle;
    case wire::goodsType::FireEssence: return hall;
    case wire::goodsType::PenaltyMaterial: return castle || hall;
    default: return true;
  }
}

int addCastleBuff(std::string_view castle, int level) {
  int sum = 0;
  forEachBuff(castle, level, [&](int row, int buff) {
    // Compares the optional directly, so a cell that is not a number simply doesn't match, where
    // number would throw.
    if (readInt(cell(castleBuff_::bufftype, buff)) == int(playerinfo::castleBuff::buff_attack))
      sum += number(CastleEnchant_::buffvalue, row);
  });
  return sum;
}

std::string CastleSpriteName(std::string_view castle, std::string_view castleLV) {
  // Without a level text, the player's own level counts; a text that is not a number becomes 0.
  // Level 0, a missing row and an empty sprite cell all lead to the first image below.
  const int level = castleLV.empty() ? castleLevel(castle == "0" ? 0 : 1) : readInt(castleLV).value_or(0);
  if (const int row = GetCastleEnchanceIndex(level, parseInt(castle)); level > 0 && row > 0)
    if (const auto sprite = cell(CastleEnchant_::sprite, row); !sprite.empty()) return std::string(sprite);
  return castle == "0" ? "castle1" : "GreatHall1";
}

}  // namespace ProcessButton
