// Prices in the store, and of castle upgrades.
#pragma once

#include "daily_offer.h"
#include "tables.h"

namespace wire {

// A box gets cheaper with each purchase, until an hour passes without one. After some purchases, the store also sells packs
// of boxes, for less than the lowest price of single boxes.
int64_t boxPrice(const Tables& tables, int shelf, int64_t purchases);
int64_t boxesPrice(const Tables& tables, int shelf, int64_t boxes);

// Each co-op ticket that a player buys on one day costs more than the last one, up to a highest price.
struct TicketPrice {
  int64_t diamonds = 0;
  bool canBuyMany = false;  // at the highest price, the player can buy more than one ticket at once
};
TicketPrice coopTicketPrice(const Tables& tables, int64_t bought);

Goods priceOf(const Tables& tables, const DailyOffer& offer);

// Returns the row of CastleEnchant with the price of a castle's next level, or 0 at the highest level.
int nextCastleLevel(const Tables& tables, int type, int64_t level);

}  // namespace wire
