// What the store sells, and at what price today.
#pragma once
#include "wire/goods.h"
#include "wire/requests.h"

namespace ProcessButton {

struct Offer {
  wire::Goods goods;
  std::string name;
  std::string nameOnCard;  // with its number: "5,000 Gold"
  std::string picture;     // in place of that of the goods
  wire::Goods price;
  std::string priceText;    // in place of one in goods: "Free", "$4.99"
  std::string info, limit;  // "They join runes."; "Daily 1/3"
  int64_t saleEnd = 0;      // until then a box is cheaper
  int64_t fullPrice = 0;    // of what is cheaper just now

  std::string closed;  // why it can't be bought: on the card, and what a tap says
  std::string refusal, refusalValue;

  wire::Totalpacket_type request{};  // buys it
  std::string index, extra;
  std::string seen;  // what the server compares with its own before it takes anything
  int product = 0;   // or it costs money: what of billingTemplate

  bool isFree() const { return !price && !product; }
};

std::optional<Offer> offerOf(int row);   // of StoreTemplate; none: this game can't sell that
std::vector<Offer> boxesAgain(int box);  // while one that was bought is cheaper: it, and several at once
Offer productOffer(int product);         // of billingTemplate
void describe(Offer& offer);             // as all goods are, where it says nothing of its own
int freeOffers();                        // of the day, not taken yet

}  // namespace ProcessButton
