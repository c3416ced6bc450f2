// Products that players pay for with real money: rows of billingTemplate.
#pragma once

#include "request.h"

namespace server {

// Sells a product that is free or already paid for: counts it, gives its goods, and runs the `Sales` below. Refuses the
// request if the product is sold out.
void sell(Request& request, int product);

// Removes everything from the tables that needs real money. Diamonds and gold still buy all the rest.
void sellNothingForMoney(Content& content);

// Registers a function that runs whenever a product is sold, before its goods are given. It may refuse the sale:
//
//   const Sales steps{[](Request& request, int product) { if (product == stepOnSale(request)) nextStep(request); }};
struct Sales {
  explicit Sales(void (*sold)(Request& request, int product));
};

}  // namespace server
