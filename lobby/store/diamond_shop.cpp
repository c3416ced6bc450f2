#include "diamond_shop.h"

#include "core/game_data.h"
#include "engine/grid.h"
#include "offer_card.h"
#include "product.h"
#include "ui/loaders.h"
#include "ui/windows.h"

using namespace GameDataManager;

namespace ProcessButton {
namespace {

std::vector<int> diamondsOnSale() {
  std::vector<int> products;
  for (int row = 1; row < rows(Table::billingTemplate); ++row)
    if (cell(billingTemplate_::type, row) == "1" && Product{row}.isSold()) products.push_back(row);
  return products;
}

}  // namespace

bool areDiamondsSold() { return !diamondsOnSale().empty(); }

void DiaPurchasePopup() {
  static Window window{Lasts::page};
  openWindow(window, "DiceShop/DiceDiaPurchase");
  const Node grid = window.find("Scroll View/Grid");
  for (const int product : diamondsOnSale())
    drawOffer(GetPrefabsBase("MenuTap/StoreSpecial_Item", grid), productOffer(product));
  grid.get<Grid>()->reposition();
}

}  // namespace ProcessButton
