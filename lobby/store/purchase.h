// Buying a product for real money: the device's payment sheet, and the server's goods for its receipt.
#pragma once

namespace ProcessButton {

void purchase(int product);  // a row of billingTemplate

}  // namespace ProcessButton
