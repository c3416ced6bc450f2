#include "package_contents.h"

#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/state.h"
#include "lobby/chests/box_contents.h"
#include "net/answers.h"
#include "product.h"
#include "purchase.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/rewards.h"

using namespace GameDataManager;
using TextManager::GetString;

namespace ProcessButton {
namespace {

constexpr float lineHeight = 132, boxHeaderHeight = 112, tileHeight = 140;  // of the list
constexpr float listHeight = 580;
constexpr int itemsPerLine = 2, tilesPerLine = 3;

PerLogin<int> shown;  // the product in the window

float heightOf(int items, int columns, float line) { return line * float((items + columns - 1) / columns); }

// Lists plain goods in two columns and, below them, each box with its contents. Returns the list's height.
float listContents(Node page, const std::vector<Goods>& all) {
  const Node grid = page.find("Grid");
  std::vector<int> boxes;
  for (const Goods& goods : all) {
    if (goods.type == goodsType::box && goods.count == 1) {
      boxes.push_back(goods.which);
      continue;
    }
    const Node item = GetPrefabsBase("PackageDetail/PackageDetailpopUp_Item", grid);
    const Node icon = item.find("IconGoods");
    GameManager::SetSpriteAndNameForReactionReward(goods, {.Obj = icon, .Amount = item.find("ItemCount"), .uiButton = icon});
    item.text("ItemName", getGoodsName(goods));
  }
  grid.get<Grid>()->reposition();
  if (grid.childCount() == 1 && boxes.empty()) grid.place(grid.position() + Vec2{155, 0});  // centres a single item
  float top = -heightOf(grid.childCount(), itemsPerLine, lineHeight);
  for (const int box : boxes) {
    const Node frame = GetPrefabsBase("PackageDetail/PackageDetailBox", page);
    showBoxContents(frame, {goodsType::box, box}, true);
    const float height = boxHeaderHeight + heightOf(frame.find("CardObject/Grid").childCount(), tilesPerLine, tileHeight);
    frame.place({frame.position().x, top});
    top -= height;
  }
  return -top;
}

void updateAvailability() {
  const Node lower = PackageDetailpopUpobj.find("Lower");
  const Product product{shown};
  lower.text("PurchaseCount", product.limit());
  lower.text("BtnYes/Price", product.price());
  lower.show("BtnYes/BtnCover", product.soldOut());
}

void open(const Product& product) {
  shown = product.row;
  openWindow(PackageDetailpopUpobj, "PackageDetail/PackageDetailpopUp", {}, {"Upper/BtnClose", "Lower/BtnNo"});
  const Node upper = PackageDetailpopUpobj.find("Upper"), below = PackageDetailpopUpobj.find("Lower");
  upper.text("PackageName", product.name());
  upper.text("ExplainText", product.info());
  const auto goods = product.goods();
  GameManager::SetSpriteAndNameForReactionReward(goods.at(0), {.Obj = upper.find("IconGoods")});
  if (!product.picture().empty()) upper.sprite("IconGoods", product.picture());
  const float height = listContents(upper.find("ListScrollView/Page"), wire::addedUp(goods));
  shrinkWindow(PackageDetailpopUpobj, std::max(listHeight - height, 0.f), {"Upper"}, {"Lower"});

  below.text("Mileage", formatText(GetString("UI_Offer_Points"), product.points()));
  below.show("BuyTerms", inKorea());
  onClick(below.find("BtnYes"), purchase, product.row);
  onClick(below.find("BtnYes/BtnCover"), [] { SimpleMessageBox("SVR_TEXT_ALREADYBUY"); });
  updateAvailability();
}

void UpdateStore(const GameManager::Record&) {
  if (PackageDetailpopUpobj) updateAvailability();
}
const GameManager::Records records{{wire::BT_::UpdateStore, UpdateStore}};

// Closes the window once its product has been bought.
void bought(const GameManager::Reply& reply) {
  const std::string receipt = reply.text(2);
  if (reply.success && receipt.starts_with(std::to_string(*shown) + ".")) destroy(PackageDetailpopUpobj);
}
const GameManager::Replies replies{{wire::PACKETTYPE::PT_buyitem, bought}};

}  // namespace

void ShowPackageDetailpopUp(int product) {
  for (const auto openOwn : ProductWindows::all())
    if (openOwn(product)) return;
  open({product});
}

}  // namespace ProcessButton
