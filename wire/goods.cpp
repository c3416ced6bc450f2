#include "goods.h"

#include "engine/format.h"

namespace wire {
namespace {

bool isNumbered(goodsType type) {
  using enum goodsType;
  constexpr std::array numbered{dice, box, emoticon, rune, missionstore, bigRune, completePackage, SkinDice};
  return std::ranges::find(numbered, type) != numbered.end();
}

int row(int64_t value) { return saturate<int>(double(value)); }

}  // namespace

Goods::Goods(goodsType type, int64_t value, int64_t count, int64_t seconds) : type(type), count(count), seconds(seconds) {
  if (type == goodsType::periodDice) *this = Goods(goodsType::dice, value, 1, count);  // here, `count` is the time
  else if (isNumbered(type)) which = row(value);
  else this->count = value * count;
}

bool Goods::isPlain() const { return !isNumbered(type); }

std::string Goods::text() const {
  if (isPlain()) return formatText("{0}*{1}", type, count);
  return formatText("{0}*{1}*{2}", type, which, count) + (seconds ? "*" + std::to_string(seconds) : "");
}

std::vector<Goods> readGoods(std::string_view list, char between, char inside) {
  std::vector<Goods> all;
  for (const auto entry : split(list, between)) {
    const auto fields = split(entry, inside);
    const auto field = [&](size_t i, int64_t otherwise) {
      return i < fields.size() && !fields[i].empty() ? parseLong(fields[i]) : otherwise;
    };
    if (const auto type = goodsType(field(0, 0)); type != goodsType::none && fields.size() > 1 && !fields[1].empty())
      all.emplace_back(type, field(1, 0), field(2, 1), field(3, 0));
  }
  return all;
}

std::vector<Goods> addedUp(const std::vector<Goods>& all) {
  std::vector<Goods> sums;
  for (const Goods& goods : all) {
    const auto same = std::ranges::find_if(sums, [&](const Goods& other) {
      return std::tie(other.type, other.which, other.seconds) == std::tie(goods.type, goods.which, goods.seconds);
    });
    if (same == sums.end()) sums.push_back(goods);
    else same->count += goods.count;
  }
  return sums;
}

std::vector<Goods> pairGoods(std::string_view types, std::string_view values) {
  std::vector<Goods> all;
  const auto kinds = split(types, '#'), amounts = split(values, '#');
  for (size_t i = 0; i < std::min(kinds.size(), amounts.size()); ++i)
    if (!kinds[i].empty() && !amounts[i].empty() && kinds[i] != "0")
      all.emplace_back(goodsType(parseInt(kinds[i])), parseLong(amounts[i]));
  return all;
}

}  // namespace wire
