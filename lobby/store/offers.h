// What the store sells, and at what price today.
#pragma once
#include "wire/vocabulary.h"

namespace ProcessButton {

struct Offer {
  std::string type, value, name;  // what the player gets
  int64_t count = 1;
  std::string priceType, priceValue;  // none: free
  std::string info, limit;            // "They join runes."; "Daily 1/3"
  int64_t saleEnd = 0;                // until then a box is cheaper

  std::string closed;  // why it can't be bought: on the card, and what a tap says
  std::string refusal, refusalValue;

  wire::Totalpacket_type request{};  // buys it
  std::string index, extra;

  bool isFree() const { return priceType.empty() || priceType == "0"; }
};

std::optional<Offer> offerOf(int row);  // of StoreTemplate; none: this game can't sell that
int freeOffers();                       // of the day, not taken yet

}  // namespace ProcessButton
