// A product for real money, a row of billingTemplate, as this player finds it now:
//
//   const Product pack{17};
//   card.text("Price", pack.soldOut() ? GetString("PB_TEXT_ENDBUY") : pack.price());
#pragma once
#include "engine/node.h"
#include "wire/goods.h"

namespace ProcessButton {

struct Product {
  int row;

  std::string name() const, info() const;
  std::string picture() const;        // of its own; empty: that of its first goods
  std::string price() const;          // "$4.99" or "₩5,500", by the player's country; "Free"
  std::string originalPrice() const;  // before the discount
  int discount() const;               // in percent
  int points() const;                 // for the VIP level
  bool isFree() const;
  bool isSold() const;  // not every server takes money

  std::vector<wire::Goods> goods() const;  // all that it gives; packages are unpacked, boxes aren't
  int bought() const;
  std::string limit() const;  // "Monthly 1/3"; empty: it can be bought for ever
  int64_t passEnd() const;    // until when the player has the pass that it gives; 0: it gives none, or they have none
  bool soldOut() const;       // just now: bought as often as can be, or its pass still runs
};

void listGoods(Node grid, const std::vector<wire::Goods>& all, size_t first = 0);  // small tiles, which a tap explains

bool inKorea();                                          // by the player's country
std::string GetBillingProductPriceWithMark2(int price);  // won for players in Korea, hundredths of a dollar elsewhere

}  // namespace ProcessButton
