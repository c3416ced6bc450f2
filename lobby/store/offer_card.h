// An offer on its card, and the window that asks whether to buy it.
#pragma once
#include "engine/actions.h"
#include "engine/node.h"
#include "offers.h"

namespace ProcessButton {

void drawOffer(Node card, const Offer& offer);   // also sets its price and what a tap does
void showPrice(Node price, const Offer& offer);  // fills "Icon" and "Label", and "Sale" with the old price and "20%↓"
void OnClickOneSaleInfo(const Offer& offer);     // opens the window that sells it; takes a free offer at once

void handleSaleEnd();        // a sale has ended: closes that window and runs onOffersEnd
inline Actions onOffersEnd;  // for pages that have to redraw their offers

}  // namespace ProcessButton
