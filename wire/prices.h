// What the store asks, and the castles.
#pragma once

#include "daily_offer.h"
#include "tables.h"

namespace wire {

// A box gets cheaper each time that it is bought again within an hour. Then several are offered at once, too, below the
// lowest price of single ones.
int64_t boxPrice(const Tables& tables, int shelf, int64_t purchases);
int64_t boxesPrice(const Tables& tables, int shelf, int64_t boxes);

// Each further ticket of a day costs more, up to a last price: from then on several can be bought at once.
struct TicketPrice {
  int64_t diamonds = 0;
  bool several = false;
};
TicketPrice coopTicketPrice(const Tables& tables, int64_t bought);

Goods priceOf(const Tables& tables, const DailyOffer& offer);

// The row of CastleEnchant with the price of a castle's next level; 0: this is the last one.
int nextCastleLevel(const Tables& tables, int type, int64_t level);

}  // namespace wire
