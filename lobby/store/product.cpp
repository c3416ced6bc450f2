#include "product.h"

#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "net/country.h"
#include "net/server_clock.h"
#include "ui/loaders.h"
#include "ui/rewards.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_string;
using TextManager::GetString;
using wire::Goods, wire::goodsType;

namespace ProcessButton {
namespace {

using enum billingTemplate_;

int priceIn(billingTemplate_ won, billingTemplate_ cents, int row) { return number(inKorea() ? won : cents, row); }

}  // namespace

void listGoods(Node grid, const std::vector<Goods>& all, size_t first) {
  clear(grid);
  for (size_t i = first; i < all.size(); ++i) {
    const Node tile = GetPrefabsBase("Package/PeriodProduct_Item", grid);
    GameManager::SetSpriteAndNameForReactionReward(
        all[i], {.Obj = tile.find("Icon"), .Amount = tile.find("RewardNumb"), .uiButton = tile});
  }
  grid.get<Grid>()->reposition();
}

bool inKorea() { return NetworkManager::country() == "KR"; }

std::string GetBillingProductPriceWithMark2(int price) {
  if (inKorea()) return formatText(GetString("PB_TEXT_PRICEWITHCOMMA"), price);
  return formatText(GetString("PB_TEXT_PRICEWITHCOMMA2"), float(price) / 100);
}

std::string Product::name() const { return GetString(cell(name_key, row)); }
std::string Product::info() const { return GetString(cell(desckey, row)); }
std::string Product::picture() const {
  constexpr std::string_view diamonds = "1";
  return cell(type, row) == diamonds ? "Dia" + std::to_string(row) + "Detail" : "";
}
bool Product::isFree() const { return priceIn(billingTemplate_::price, price2, row) == 0; }

bool Product::isSold() const { return !cell(id, row).empty(); }

std::string Product::price() const {
  if (isFree()) return GetString("PB_TEXT_FREE");
  return GetBillingProductPriceWithMark2(priceIn(billingTemplate_::price, price2, row));
}
std::string Product::originalPrice() const {
  return GetBillingProductPriceWithMark2(priceIn(originprice, originprice2, row));
}
int Product::discount() const {
  return 100 - priceIn(billingTemplate_::price, price2, row) * 100 / std::max(priceIn(originprice, originprice2, row), 1);
}
int Product::points() const { return number(chargePoint, row); }

std::vector<Goods> Product::goods() const {
  std::vector<Goods> all;
  for (const Goods& goods : wire::pairGoods(cell(rewardType, row), cell(rewardValue, row))) {
    if (goods.type != goodsType::completePackage) {
      all.push_back(goods);
      continue;
    }
    for (int slot = 0; slot < 6; ++slot) {
      const auto at = [&](CompletePackage_ first) { return readInt(cell(first + 3 * slot, goods.which)).value_or(0); };
      using enum CompletePackage_;
      if (at(rt1) > 0) all.emplace_back(goodsType(at(rt1)), at(rv1), at(rc1));
    }
  }
  return all;
}

int Product::bought() const {
  const auto place = readInt(cell(binarybilling, row));
  if (!place) return 0;
  return readInt(Util::getdataparse(playerinfo::Data_string[ST_characterdata_string::binary_billing], *place, '#'))
      .value_or(0);
}

std::string Product::limit() const {
  const int maxCount = number(MaxBuyCount, row);
  if (maxCount < 1) return "";
  return formatText(GetString("PB_SPECIALSTORE_LIMIT_" + std::to_string(number(buytype, row) + 1)), bought(), maxCount);
}

int64_t Product::passEnd() const {
  for (const auto& [pass, end] : {std::pair{goodsType::premiumPlus, ST_characterdata_string::premiumCoopTime},
                                  {goodsType::specialIdle, ST_characterdata_string::SpecialIdleTime}})
    if (std::ranges::count(goods(), pass, &Goods::type) > 0) return readDate(playerinfo::Data_string[end]).value_or(0);
  return 0;
}

bool Product::soldOut() const {
  const int maxCount = number(MaxBuyCount, row);
  return (maxCount > 0 && bought() >= maxCount) || passEnd() > GameManager::GetDatetimeNow();
}

}  // namespace ProcessButton
