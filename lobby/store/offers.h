// What the store sells, and at what price today.
#pragma once
#include "wire/goods.h"
#include "wire/requests.h"

namespace ProcessButton {

struct Offer {
  wire::Goods goods;
  std::string name;
  std::string nameOnCard;  // with the amount: "5,000 Gold"
  std::string picture;     // replaces the picture of the goods
  wire::Goods price;
  std::string priceText;    // replaces `price`: "Free", "$4.99"
  std::string info, limit;  // "They join runes."; "Daily 1/3"
  int64_t saleEnd = 0;      // end of a box's sale; 0: no sale
  int64_t fullPrice = 0;    // price before the sale

  std::string whyClosed;              // why it can't be bought, as the card shows it; empty: it can
  std::string refusal, refusalValue;  // text key, and its value, of the message after a tap

  wire::Totalpacket_type request{};  // the request that buys it
  std::string index, extra;
  std::string seen;  // what the player saw, such as the price; if it has changed, the server refuses
  int product = 0;   // its row of billingTemplate if it costs real money; otherwise 0

  bool isFree() const { return !price && !product; }
};

std::optional<Offer> offerOf(int row);       // row of StoreTemplate; none if it isn't for sale
std::vector<Offer> followUpOffers(int box);  // to buy the box again while it is cheaper: one, or several at once
Offer productOffer(int product);             // row of billingTemplate
void describe(Offer& offer);                 // fills in missing texts with those of the goods
int freeOffers();                            // number of today's free offers not taken yet

}  // namespace ProcessButton
