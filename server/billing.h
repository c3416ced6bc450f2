// Products that players pay for with real money: rows of billingTemplate.
#pragma once

#include "request.h"

namespace server {

// Counts a product, gives all that it holds and what follows from having bought it; refuses it when it is sold out.
// For what is free or was paid for.
void sell(Request& request, int product);

// Takes out of the tables what only money buys or brings. Diamonds and gold still buy all the rest.
void sellNothingForMoney(Content& content);

// Runs whenever a product is sold, before its goods are given, and may refuse it:
//
//   const Sales steps{[](Request& request, int product) { if (product == stepOnSale(request)) nextStep(request); }};
struct Sales {
  explicit Sales(void (*sold)(Request& request, int product));
};

}  // namespace server
