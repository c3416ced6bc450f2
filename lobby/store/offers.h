// What the store sells, and at what price today.
#pragma once
#include "wire/goods.h"

namespace ProcessButton {

struct Offer {
  wire::Goods goods;
  std::string name;
  wire::Goods price;        // none: free
  std::string info, limit;  // "They join runes."; "Daily 1/3"
  int64_t saleEnd = 0;      // until then a box is cheaper

  std::string closed;  // why it can't be bought: on the card, and what a tap says
  std::string refusal, refusalValue;

  wire::Totalpacket_type request{};  // buys it
  std::string index, extra;

  bool isFree() const { return !price; }
};

std::optional<Offer> offerOf(int row);  // of StoreTemplate; none: this game can't sell that
int freeOffers();                       // of the day, not taken yet

}  // namespace ProcessButton
