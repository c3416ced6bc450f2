#include "offers.h"

#include "core/castle.h"
#include "core/dice_texts.h"
#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/tree.h"
#include "lobby/collection/dice_cards.h"
#include "net/server_clock.h"
#include "product.h"
#include "ui/rewards.h"
#include "wire/daily_offer.h"
#include "wire/prices.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using playerinfo::ST_characterdata_string;
using TextManager::GetString;
using wire::Totalpacket_type;

namespace ProcessButton {
namespace {

std::string text(std::string_view cell) { return std::string(cell); }
void requireClass(Offer& offer, std::string_view needed) {
  if (playerinfo::Data_int[ST_characterdata_int::grade] >= readInt(needed).value_or(0)) return;
  offer.whyClosed = formatText(GetString("PB_TEXT_NEEDCLASSBUY"), text(needed));
  offer.refusal = "PB_TEXT_NEEDGRADE";
  offer.refusalValue = needed;
}

void markSoldOut(Offer& offer) {
  if (!offer.whyClosed.empty()) return;
  offer.whyClosed = GetString("PB_TEXT_ENDBUY");
  offer.refusal = "SVR_TEXT_ALREADYBUY";
}

// Sets the limit, such as "Weekly 3/5". The account lists how often the player has bought each row.
void setLimit(Offer& offer, int period, ST_characterdata_string list, int row, int maxCount) {
  const int bought = readInt(Util::getdataparse(playerinfo::Data_string[list], row, '#')).value_or(0);
  offer.limit = formatText(GetString("PB_SPECIALSTORE_LIMIT_" + std::to_string(period)), bought, maxCount);
  if (bought >= maxCount) markSoldOut(offer);
}

// Returns a text key if the player can't use the goods, such as cards for a die at its highest level; otherwise null.
const char* uselessKey(const Goods& goods) {
  if (goods.type != goodsType::dice) return isStillUseful(goods.type) ? nullptr : "PB_TEXT_CASTLECOMPLETE";
  const int die = GameManager::keyOf(goods.which);
  return die && !GameManager::progressOf(playerinfo::inventory_Dice[die]).cost ? "PB_TEXT_MAXLEVEL" : nullptr;
}

std::optional<Offer> offerOfTheDay(const std::string& place) {
  using enum randomStoreTemplate_;
  const std::string drawn =
      Util::getdataparse(playerinfo::Data_string[ST_characterdata_string::dailyStore], parseInt(place), '#');
  if (drawn.empty()) return {};
  const auto daily = record::read<wire::DailyOffer>(drawn, '*');
  const auto& [row, bought, type, value, count] = daily;
  Offer offer{.goods = {type, value},
              .price = wire::priceOf(tables(), daily),
              .request = Totalpacket_type::buyDailyStore,
              .index = place,
              .seen = drawn};
  offer.goods.count = count;
  if (type == goodsType::dia) offer.picture = "Dia2";
  requireClass(offer, cell(needGrade, row));
  if (bought) markSoldOut(offer);
  return offer;
}

Offer goldOffer(int row) {
  using enum GoldStoreTemplate_;
  Offer offer{.goods = goodsIn(rewardtype, row),
              .name = GetGoldStoreTemplateData(row, name),
              .price = goodsIn(pricetype, row),
              .request = Totalpacket_type::buyGold};
  requireClass(offer, cell(classlimit, row));
  if (cell(buytype, row) != "0")
    setLimit(offer, number(buytype, row) + 1, ST_characterdata_string::GoldStoreData, row, number(maxbuy, row));
  return offer;
}

Offer buffOffer(int row) {
  using enum SpecialStoreTemplate_;
  Offer offer{.goods = goodsIn(RewardType, row),
              .name = GetSpecialStoreTemplateData(row, Name),
              .price = goodsIn(PriceType, row),
              .info = GetString(cell(Desc, row)),
              .request = Totalpacket_type::buySpecial};
  setLimit(offer, std::max(number(BuyType, row), 1), ST_characterdata_string::SpecialStore, row, number(MaxBuy, row));
  return offer;
}

// Gold for diamonds.
Offer goldExchangeOffer(int row, int shelf) {
  const auto setting = systemDataTemplateID_(row);
  const Goods gold = goodsIn(setting, 1);
  return {.goods = gold,
          .nameOnCard = getGoodsName(gold, ValueSide::left),
          .picture = text(cell(setting, 4)) + text(cell(setting, 3)),
          .price = goodsIn(StoreTemplate_::pricetype, shelf),
          .request = Totalpacket_type::buyGold,
          .extra = "systemdata"};
}

// A box gets cheaper with each purchase, until the player hasn't bought one for a while.
Offer boxOffer(int box, int shelf) {
  using enum StoreTemplate_;
  Offer offer{.goods = {goodsType::box, box},
              .price = goodsIn(pricetype, shelf),
              .request = Totalpacket_type::OpenChestBox,
              .index = std::to_string(box),
              .extra = "1"};
  const int64_t purchases = playerinfo::Data_int[number(saleint, shelf)];
  const int64_t end = readDate(playerinfo::Data_string[number(salestring, shelf)]).value_or(0);
  if (purchases > 0 && end > GameManager::GetDatetimeNow()) {
    offer.fullPrice = offer.price.count;
    offer.saleEnd = end;
    offer.price.count = wire::boxPrice(tables(), shelf, purchases);
  }
  offer.seen = std::to_string(offer.price.count);
  return offer;
}

Offer multiBoxOffer(Offer offer, int shelf, int boxes) {
  offer.goods.count = boxes;
  offer.price.count = wire::boxesPrice(tables(), shelf, boxes);
  offer.fullPrice *= boxes;
  offer.extra = std::to_string(boxes);
  offer.seen = std::to_string(offer.price.count);
  return offer;
}

std::optional<Offer> read(int row) {
  using enum StoreTemplate_;
  constexpr std::string_view premiumPage = "5";  // premium_page.cpp draws this page
  const std::string_view kind = cell(linkTemplate, row);
  if (kind == "dailyStore") return offerOfTheDay(text(cell(isUseData, row)));
  if (kind == "os_GoldStoreTemplate") return goldOffer(number(linkindex, row));
  if (kind == "os_SpecialStoreTemplate") return buffOffer(number(linkindex, row));
  if (kind == "os_systemdataTemplate") return goldExchangeOffer(number(linkindex, row), row);
  if (kind == "os_billingTemplate" && cell(tab, row) != premiumPage && Product{number(linkindex, row)}.isSold())
    return productOffer(number(linkindex, row));
  if (kind == "os_boxTemplate" && !cell(saleint, row).empty()) return boxOffer(number(linkindex, row), row);
  return {};
}

}  // namespace

void describe(Offer& offer) {
  const Goods& goods = offer.goods;
  if (offer.isFree()) offer.priceText = GetString("PB_TEXT_FREE");
  if (offer.name.empty()) offer.name = getGoodsName(goods);
  if (offer.info.empty())
    offer.info = goods.type == goodsType::dice ? GetDiceSkillDesc(goods.which, 1, upgrade_show_state::none)
                                               : GetGoodsInfoTemplateData(int(goods.type), GoodsInfoTemplate_::descKey);
  const char* refusalKey = offer.product ? nullptr : uselessKey(goods);
  if (!refusalKey || !offer.whyClosed.empty()) return;
  offer.whyClosed = GetString("PB_TEXT_NOTNEEDED");
  offer.refusal = refusalKey;
}

// An offer for real money. Players can look at its contents even when it's sold out.
Offer productOffer(int row) {
  const Product product{row};
  Offer offer{.goods = product.goods().at(0),
              .name = product.name(),
              .picture = product.picture(),
              .priceText = product.price(),
              .info = product.info(),
              .limit = product.limit(),
              .product = row};
  if (product.soldOut()) markSoldOut(offer);
  describe(offer);
  return offer;
}

std::optional<Offer> offerOf(int row) {
  std::optional<Offer> offer;
  guarded("reading", "an offer", [&] {  // a faulty row must not break the others
    if (auto found = read(row)) describe(*found), offer = std::move(found);
  });
  if (!offer) return {};
  if (offer->index.empty()) offer->index = std::to_string(row);
  return offer;
}

std::vector<Offer> followUpOffers(int box) {
  using enum StoreTemplate_;
  constexpr auto packageMultiple = systemDataTemplateID_::packageMultiple;
  for (int row = 1; row < rows(Table::StoreTemplate); ++row) {
    if (cell(linkTemplate, row) != "os_boxTemplate" || cell(saleint, row).empty() || number(linkindex, row) != box) continue;
    const auto found = offerOf(row);
    if (!found || found->saleEnd == 0) return {};
    const Offer& one = *found;
    if (playerinfo::Data_int[number(saleint, row)] < number(packageMultiple, 1)) return {one};
    return {one, multiBoxOffer(one, row, number(packageMultiple, 3)), multiBoxOffer(one, row, number(packageMultiple, 4))};
  }
  return {};
}

int freeOffers() {
  int count = 0;
  for (int row = 1; row < rows(Table::StoreTemplate); ++row)
    if (cell(StoreTemplate_::linkTemplate, row) == "dailyStore")
      if (const auto offer = offerOf(row)) count += offer->isFree() && offer->whyClosed.empty();
  return count;
}

}  // namespace ProcessButton
