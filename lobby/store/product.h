// A product for real money (a row of billingTemplate) in its current state for this player:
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
  std::string picture() const;        // its own picture; if empty, that of its first goods is used
  std::string price() const;          // "$4.99" or "₩5,500", by the player's country; "Free"
  std::string originalPrice() const;  // before the discount
  int discount() const;               // in percent
  int points() const;                 // for the VIP level
  bool isFree() const;
  bool isSold() const;  // false if this server doesn't sell it

  std::vector<wire::Goods> goods() const;  // everything in it; packages are unpacked, boxes aren't
  int bought() const;
  std::string limit() const;  // "Monthly 1/3"; empty if there is no limit
  int64_t passEnd() const;    // when the player's pass from this product ends; 0 without one
  bool soldOut() const;       // true if it was bought as often as allowed, or its pass is still active
};

// Shows goods as small tiles, from the index `first` on. A tap on a tile explains its goods.
void listGoods(Node grid, const std::vector<wire::Goods>& all, size_t first = 0);

bool inKorea();                                          // by the player's country
std::string GetBillingProductPriceWithMark2(int price);  // price: in won for players in Korea, otherwise in cents

}  // namespace ProcessButton
