#include "banners.h"

#include "core/game_data.h"
#include "core/util.h"
#include "engine/clock.h"
#include "engine/grid.h"
#include "engine/touch.h"
#include "lobby/chests/box_contents.h"
#include "package_contents.h"
#include "product.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/rewards.h"
#include "ui/swipe_page.h"

using namespace GameDataManager;
using wire::systemDataTemplateID_;

namespace ProcessButton {
namespace {

// Turns to the next banner after six seconds without a touch on the strip.
struct StoreBanners : Component {
  float waited = 0;

  void update() override {
    const auto pages = node().find("Scroll").get<UISwipePage>();
    const auto finger = Touch::firstFinger();
    const bool isTouched = finger && Touch::areaAt(*finger).node().getAbove<UISwipePage>() == pages;
    waited = isTouched ? 0 : waited + Clock::tickSeconds;
    if (waited >= 6) {
      waited = 0;
      pages->turnTo(pages->curPage % pages->maxPage + 1);
    }
  }
};

// Shows how many dice cards, diamonds and gold the package contains.
void showContents(Node place, const Product& package) {
  const auto all = package.goods();
  GameManager::SetSpriteAndNameForReactionReward(all.at(0), {.Obj = place.find("Chest")});
  place.text("Card/TxtNumber", cardsIn(all[0].which).text());
  for (const auto& [name, type] : {std::pair{"Dia", goodsType::dia}, {"Gold", goodsType::gold}}) {
    const auto goods = std::ranges::find(all, type, &Goods::type);
    place.show(name, goods != all.end());
    if (goods != all.end()) place.find(name).text("TxtNumber", Util::ToPrice(goods->count));
  }
}

void draw(Node banner, systemDataTemplateID_ slot) {
  const Product product{number(slot, 2)};
  banner.sprite("Banner", cell(slot, 1));
  banner.text("PackName", product.name());
  const bool hasContents = cell(slot, 4) == "1";
  banner.show("Contents", hasContents);
  if (hasContents) showContents(banner.find("Contents"), product);
  banner.text("BannerTxt", hasContents ? "" : product.info());
  banner.text("Price", product.price());
  banner.text("CanBuy", product.limit());
  banner.show("CanBuy", !product.limit().empty());
  onClick(banner, ShowPackageDetailpopUp, product.row);
}

}  // namespace

void drawBanners(Node strip) {
  const Node grid = strip.find("Scroll/Grid");
  clear(grid);
  for (int slot = 0; slot < 4; ++slot) {
    const auto row = systemDataTemplateID_(int(systemDataTemplateID_::storebanner1) + slot);
    if (!cell(row, 1).empty() && Product{number(row, 2)}.isSold())
      draw(GetPrefabsBase("MenuTap/StoreProduct_Item", grid), row);
  }
  grid.get<Grid>()->reposition();
  strip.show(grid.childCount() > 0);
  strip.find("Scroll").get<UISwipePage>()->setPages(grid.childCount(), strip.find("PackPage"));
  if (!strip.get<StoreBanners>()) strip.add<StoreBanners>();
}

}  // namespace ProcessButton
