// The window with the contents of a product for real money, and the button that buys it.
#pragma once
#include "engine/registry.h"
#include "ui/windows.h"

namespace ProcessButton {

inline Window PackageDetailpopUpobj{Lasts::page};  // the open one, or none
void ShowPackageDetailpopUp(int product);          // a row of billingTemplate

// Handlers for products with a window of their own. Each returns true if it has opened its window.
//
//   const ProductWindows pass{[](int product) { return product == royalPass && (openPass(), true); }};
using ProductWindows = Entries<bool (*)(int product)>;

}  // namespace ProcessButton
