#include "diamond_shop.h"

#include "core/game_data.h"
#include "engine/grid.h"
#include "offer_card.h"
#include "ui/loaders.h"
#include "ui/windows.h"

using namespace GameDataManager;

namespace ProcessButton {

void DiaPurchasePopup() {
  static Window window{Lasts::page};
  openWindow(window, "DiceShop/DiceDiaPurchase");
  const Node grid = window.find("Scroll View/Grid");
  for (int product = 1; product < rows(Table::billingTemplate); ++product) {
    const std::string_view type = cell(billingTemplate_::type, product);
    if (type.empty()) break;
    if (type == "1") drawOffer(GetPrefabsBase("MenuTap/StoreSpecial_Item", grid), productOffer(product));
  }
  grid.get<Grid>()->reposition();
}

}  // namespace ProcessButton
