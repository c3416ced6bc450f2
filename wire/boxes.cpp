#include "boxes.h"

#include "engine/format.h"
#include "runes.h"

namespace wire {
namespace {

using namespace columns;
using enum boxTemplate_;

constexpr int legendary = 4, runeSlots = 3;

struct Cards {
  goodsType type;
  boxTemplate_ count, listed;
  Column use, rarity, rate;
};
constexpr Cards dice{goodsType::dice, normalValue, fixedDice, diceTemplate_::use, diceTemplate_::grade, diceTemplate_::rate};
constexpr Cards skins{goodsType::SkinDice,          skinnormalValue,        fixedskin, SkinDiceTemplate_::SkinUse,
                      SkinDiceTemplate_::SkinGrade, SkinDiceTemplate_::rate};

bool isAmong(std::string_view numbers, int64_t number) {  // a list like "0#2"; "-1" means any number
  return numbers.empty() || numbers == "-1" || std::ranges::count(split(numbers, '#'), std::to_string(number)) > 0;
}

class BoxReader {
 public:
  BoxReader(const Tables& tables, int row, const BoxOwner& owner) : tables(tables), row(row), owner(owner) {}

  std::vector<BoxPart> parts() {
    add(amountOf(goodsType::gold, gold, goldrate));
    add(amountOf(goodsType::dia, dia, diarate));
    for (int rarity = legendary; rarity > 0; --rarity)
      for (const Cards& cards : {dice, skins}) add(cardsOf(cards, rarity));
    for (int slot = 0; slot < runeSlots; ++slot) add(runesOf(slot));
    add(amountOf(goodsType::composeStone, compose));
    return std::move(found);
  }

 private:
  void add(BoxPart part) {
    const bool isPlain = Goods(part.type, 1).isPlain();
    if (part.count > 0 && (isPlain || !part.kinds.empty())) found.push_back(std::move(part));
  }

  // Reads "5" as 5 for certain and "1#30" as 1 with a chance of 30 percent.
  BoxPart amountOf(goodsType type, Column cell, std::optional<Column> growth = {}) const {
    const auto numbers = split(tables.cell(cell, row), '#');
    const int64_t count = readLong(numbers[0]).value_or(0), classes = std::min(tables.number(isAddGrade, row), owner.grade);
    const float share = growth ? float(tables.number(*growth, row)) / 100 : 0;
    return {.type = type,
            .count = count + int64_t(double(count) * double(share) * double(classes)),
            .percent = numbers.size() > 1 ? parseInt(numbers[1]) : 100};
  }

  BoxPart cardsOf(const Cards& cards, int rarity) const {
    const bool isBest = rarity == legendary;  // players of higher classes don't get more of these
    const int place = rarity - 1;
    BoxPart part =
        amountOf(cards.type, cards.count + place, isBest ? std::nullopt : std::optional<Column>(normalrate + place));
    if (part.count < 1) return {};
    part.rarity = rarity;
    if (isBest) part.kinds = listed(cards.listed, cards.rate);
    part.isListed = !part.kinds.empty();
    if (!part.isListed)
      part.kinds = chancesOf(tables, cards.rate, [&](int kind) {
        return tables.cell(cards.use, kind) == "1" && tables.number(cards.rarity, kind) == rarity;
      });
    if (isBest && cards.type == goodsType::dice && part.kinds.size() > 1) addHeroes(part.kinds);
    return part;
  }

  // Adds the hidden heroes that the player has woken, each as likely as the first kind in the list.
  void addHeroes(std::vector<Chance>& kinds) const {
    const int64_t weight = kinds[0].weight;
    const auto woken = split(owner.wokenHeroes, '#');
    for (size_t condition = 1; condition < woken.size(); ++condition)
      if (woken[condition] == "1")
        kinds.push_back({int(tables.number(HiddenHeroCondition_::hiddenHero, int(condition))), weight});
    std::ranges::sort(kinds, {}, &Chance::row);
  }

  BoxPart runesOf(int slot) const {
    const auto own = [slot](boxTemplate_ first) { return first + slot * (int(isBigRune2) - int(isBigRune1)); };
    const auto cell = [&](boxTemplate_ first) { return tables.cell(own(first), row); };
    if (cell(runegrade1).empty()) return {};
    const bool isBig = cell(isBigRune1) == "1";
    const RuneColumns columns = runeColumns(isBig);
    BoxPart part = amountOf(isBig ? goodsType::bigRune : goodsType::rune, own(runevalue1));
    part.kinds = listed(own(fixedrune1), columns.rate);
    if (part.kinds.empty())
      part.kinds = chancesOf(tables, columns.rate, [&](int rune) {
        return isAmong(cell(runetype1), tables.number(columns.colour, rune)) &&
               isAmong(cell(runegrade1), tables.number(columns.grade, rune));
      });
    return part;
  }

  // Reads "30#36", or "30*2#36*1" with weights that replace the usual ones. "0" means none.
  std::vector<Chance> listed(Column cell, Column rate) const {
    std::vector<Chance> kinds;
    for (const auto entry : split(tables.cell(cell, row), '#')) {
      const auto parts = split(entry, '*');
      const int kind = readInt(parts[0]).value_or(0);
      const int64_t weight = parts.size() > 1 ? parseLong(parts[1]) : tables.number(rate, kind);
      if (kind > 0 && weight > 0) kinds.push_back({kind, weight});
    }
    return kinds;
  }

  const Tables& tables;
  const int row;
  const BoxOwner& owner;
  std::vector<BoxPart> found;
};

}  // namespace

std::vector<Chance> chancesOf(const Tables& tables, Column weight, const std::function<bool(int row)>& fits) {
  std::vector<Chance> rows;
  for (int row = 1; row <= tables.rows(weight.table); ++row)
    if (const int64_t number = tables.number(weight, row); number > 0 && fits(row)) rows.push_back({row, number});
  return rows;
}

Box readBox(const Tables& tables, int row, const BoxOwner& owner) {
  return {BoxReader(tables, row, owner).parts(), readGoods(tables.cell(meterial, row), '*', '#')};
}

}  // namespace wire
