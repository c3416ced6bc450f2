// One of the store's daily offers: fields joined by *.
#pragma once
#include "account.h"
#include "record.h"

namespace wire {

struct DailyOffer {
  int row = 0, bought = 0;  // bought: 0 or 1
  goodsType type{};
  int64_t value = 0, count = 1;  // for plain goods, both are the amount
  auto fields() { return std::tie(row, bought, type, value, count); }
};

}  // namespace wire
