// An offer of the day in the store, joined by *.
#pragma once
#include "account.h"
#include "record.h"

namespace wire {

struct DailyOffer {
  int row = 0, bought = 0;  // 1: it is
  goodsType type{};
  int64_t value = 0, count = 1;  // of plain goods both are the amount
  auto fields() { return std::tie(row, bought, type, value, count); }
};

}  // namespace wire
