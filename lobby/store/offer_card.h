// An offer on its card, and the window that asks whether to buy it.
#pragma once
#include "engine/actions.h"
#include "engine/node.h"
#include "offers.h"

namespace ProcessButton {

void drawOffer(Node card, const Offer& offer);   // with its price and what a tap does
void showPrice(Node price, const Offer& offer);  // its "Icon" and "Label"; in "Sale" what it cost before, and "20%↓"
void OnClickOneSaleInfo(const Offer& offer);     // what it is and what it costs; free things are simply taken

void offersEnd();            // what was on sale until now has gone, also from that window
inline Actions onOffersEnd;  // the page draws what there is now

}  // namespace ProcessButton
