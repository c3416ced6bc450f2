#include "battle_pay.h"

#include "engine/format.h"

namespace wire {

int64_t coopKeys(int64_t stages, std::string_view ends, std::string_view rates) {
  const auto bands = split(ends, '#'), pay = split(rates, '#');
  int64_t keys = 0, paidStages = 0, rate = 1;
  for (size_t band = 0; band < std::min(bands.size(), pay.size()); ++band) {
    if (bands[band].empty() || pay[band].empty()) continue;
    rate = parseLong(pay[band]);
    const int64_t end = std::max(paidStages, std::min(parseLong(bands[band]), stages));
    keys += (end - paidStages) * rate;
    paidStages = end;
  }
  return keys + (stages - paidStages) * rate;
}

double keysForUses(int64_t keys, int64_t extraUses, int64_t pass) {
  const int64_t halfPaidUses = pass > 0 ? std::max<int64_t>(extraUses - pass, 0) : 0;
  return double(keys) * (double(1 + extraUses) - double(halfPaidUses) / 2);
}

int64_t addedByBuff(const Tables& tables, goodsType buff, int64_t amount) {
  return (amount * tables.number(columns::GoodsInfoTemplate_::value, int(buff)) + 9999) / 10000;
}

}  // namespace wire
