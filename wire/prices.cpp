#include "prices.h"

#include "engine/format.h"

namespace wire {
namespace {

using namespace columns;
using enum boxTemplate_;

int64_t share(int64_t price, int64_t parts) { return price * parts / 10000; }

int boxOfShelf(const Tables& tables, int shelf) { return int(tables.number(StoreTemplate_::linkindex, shelf)); }

// Returns the price below which a box never falls. A box without a lowest price in the table never gets cheaper.
int64_t lowestPrice(const Tables& tables, int shelf) {
  const int64_t minimum = tables.number(saleMin, boxOfShelf(tables, shelf));
  return minimum > 0 ? minimum : tables.number(StoreTemplate_::pricevalue, shelf);
}

}  // namespace

int64_t boxPrice(const Tables& tables, int shelf, int64_t purchases) {
  const int box = boxOfShelf(tables, shelf);
  const int64_t full = tables.number(StoreTemplate_::pricevalue, shelf);
  if (purchases < 1) return full;
  const int64_t discount =
      share(full, tables.number(firstsale, box)) + tables.number(secondconstantsale, box) * (purchases - 1);
  return std::max(lowestPrice(tables, shelf), full - discount);
}

int64_t boxesPrice(const Tables& tables, int shelf, int64_t boxes) {
  const int64_t lowest = lowestPrice(tables, shelf) * boxes;
  return lowest - share(lowest, tables.number(systemDataTemplateID_::packageMultiple, 2));
}

TicketPrice coopTicketPrice(const Tables& tables, int64_t bought) {
  const auto setting = [&](int value) { return split(tables.cell(systemDataTemplateID_::coopSetting, value), '#'); };
  const auto prices = setting(1), steps = setting(4);
  const auto step = std::ranges::find_if(steps, [&](auto count) { return readInt(count).value_or(0) > bought; });
  const size_t place = std::min(size_t(step - steps.begin()), prices.size() - 1);
  return {readInt(prices[place]).value_or(0), step == steps.end()};
}

Goods priceOf(const Tables& tables, const DailyOffer& offer) {
  Goods price = tables.goodsIn(randomStoreTemplate_::priceType, offer.row);
  if (tables.number(randomStoreTemplate_::isMultpleByValue, offer.row) == 1) price.count *= offer.count;
  return price;
}

int nextCastleLevel(const Tables& tables, int type, int64_t level) {
  using enum CastleEnchant_;
  const auto rowOf = [&](int64_t level) { return tables.rowWith({{castletype, type}, {grade, level}}); };
  return tables.cell(isMax, rowOf(level)) == "0" ? 0 : rowOf(level + 1);
}

}  // namespace wire
