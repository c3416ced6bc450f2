// The store: the day's offers, the gold and buff stores, gold for diamonds, boxes.
#include "engine/format.h"
#include "server/billing.h"
#include "server/calendar.h"
#include "server/goods.h"
#include "server/offers.h"
#include "wire/daily_offer.h"
#include "wire/prices.h"

namespace server {
namespace {

void giveInStore(Request& request, const wire::Goods& goods) {
  giveAndShow(request, goods);
  request.show(BT_::UpdateStore);
}

bool isCountable(goodsType type) { return type != goodsType::dice && type != goodsType::rune && type != goodsType::box; }

// Draws a daily offer. Some can only be bought in one of the player's next classes.
std::string drawOffer(Request& request, int group) {
  constexpr int classesAhead = 3;
  const Content& content = request.world.content;
  const int row = drawRow(request, randomStoreTemplate_::rate, [&](int offer) {
    return content.number(randomStoreTemplate_::group, offer) == group &&
           content.number(randomStoreTemplate_::needGrade, offer) <= request.account[Number::grade] + classesAhead;
  });
  const auto type = goodsType(content.number(randomStoreTemplate_::rewardtype, row));
  const int64_t min = content.number(randomStoreTemplate_::countmin, row),
                max = content.number(randomStoreTemplate_::countmax, row);
  const int64_t count = min + request.world.randomBelow(std::max(int(max - min), 0) + 1);
  int64_t value = isCountable(type) ? count : content.number(randomStoreTemplate_::rewardvalue, row);
  if (type == goodsType::dice)
    value = drawRow(request, diceTemplate_::rate, [&, rarity = value](int die) {
      return content.cell(diceTemplate_::use, die) == "1" && content.number(diceTemplate_::grade, die) == rarity;
    });
  if (type == goodsType::rune)
    value = drawRow(request, Table::RuneTemplate, [&](int rune) { return content.cell(RuneTemplate_::Grade, rune) == "0"; });
  return record::write(wire::DailyOffer{row, 0, type, value, count}, '*');
}

void buyDailyStore(Request& request) {
  if (request.isNewDay) return request.show(BT_::SimpleTextMessage, "UI_Store_NewOffers");
  const Content& content = request.world.content;
  std::string& offers = request.account[Text::dailyStore];
  const auto place = size_t(request.number(0, 1, int(split(offers, '#').size()) - 1));
  const std::string drawn = item(offers, place);
  if (request.hasOfferChanged(drawn)) return;
  auto offer = record::read<wire::DailyOffer>(drawn, '*');
  const auto& [row, bought, type, value, count] = offer;
  if (bought) refuse("SVR_TEXT_ALREADYBUY");
  if (request.account[Number::grade] < content.number(randomStoreTemplate_::needGrade, row)) refuse("SVR_TEXT_CANTBUY");
  pay(request, wire::priceOf(content, offer));
  offer.bought = 1;
  setItem(offers, place, record::write(offer, '*'));
  giveInStore(request, {type, value, isCountable(type) ? 1 : count});
}

int linked(Request& request, std::string_view kind) {
  const Content& content = request.world.content;
  const int row = request.number(0, 1, content.rows(Table::StoreTemplate));
  if (content.cell(StoreTemplate_::linkTemplate, row) != kind)
    throw std::runtime_error("the store doesn't sell that this way");
  return int(content.number(StoreTemplate_::linkindex, row));
}

void exchange(Request& request) {
  const Content& content = request.world.content;
  const int row = linked(request, "os_systemdataTemplate"), shelf = request.number(0, 1, content.rows(Table::StoreTemplate));
  pay(request, StoreTemplate_::pricetype, shelf);
  giveInStore(request, content.goodsIn(Tunable(row), 1));
}

void buyGold(Request& request) {
  if (request.text(1) == "systemdata") return exchange(request);
  const Content& content = request.world.content;
  const int row = linked(request, "os_GoldStoreTemplate");
  if (request.account[Number::grade] < content.number(GoldStoreTemplate_::classlimit, row)) refuse("SVR_TEXT_CANTBUY");
  const bool limited = content.number(GoldStoreTemplate_::buytype, row) != 0;
  countPurchase(request.account[Text::GoldStoreData], size_t(row),
                limited ? content.number(GoldStoreTemplate_::maxbuy, row) : 0);
  pay(request, GoldStoreTemplate_::pricetype, row);
  giveInStore(request, content.goodsIn(GoldStoreTemplate_::rewardtype, row));
}

void buySpecial(Request& request) {
  const Content& content = request.world.content;
  const int row = linked(request, "os_SpecialStoreTemplate");
  countPurchase(request.account[Text::SpecialStore], size_t(row), content.number(SpecialStoreTemplate_::MaxBuy, row));
  pay(request, SpecialStoreTemplate_::PriceType, row);
  giveInStore(request, content.goodsIn(SpecialStoreTemplate_::RewardType, row));
}

int shelfOf(const Content& content, int box) {
  const int shelf = content.rowWhere(Table::StoreTemplate, [&](int row) {
    return content.cell(StoreTemplate_::linkTemplate, row) == "os_boxTemplate" &&
           content.number(StoreTemplate_::linkindex, row) == box;
  });
  if (content.cell(StoreTemplate_::pricevalue, shelf).empty()) throw std::runtime_error("a box that isn't sold");
  return shelf;
}

int64_t priceOf(const Content& content, int shelf, int64_t boxes, int64_t purchases) {
  if (boxes == 1) return wire::boxPrice(content, shelf, purchases);
  const auto multiple = [&](int value) { return content.number(Tunable::packageMultiple, value); };
  if (boxes != multiple(3) && boxes != multiple(4)) throw std::runtime_error("so many boxes aren't sold at once");
  if (purchases < std::max<int64_t>(multiple(1), 1)) refuse("PB_TEXT_SELLOVER");
  return wire::boxesPrice(content, shelf, boxes);
}

void OpenChestBox(Request& request) {
  constexpr int64_t saleTime = hourMs, maxDelay = 3000;  // ms; a tap in the last second still counts
  const Content& content = request.world.content;
  const int box = request.number(0, 1, content.rows(Table::boxTemplate)), shelf = shelfOf(content, box);
  const int64_t boxes = request.number(1, 1, 1000);
  if (content.cell(StoreTemplate_::saleint, shelf).empty()) {
    payRefundBox(request, shelf);
    return giveInStore(request, {goodsType::box, box});
  }
  int64_t& purchases = request.account.numbers.at(size_t(content.number(StoreTemplate_::saleint, shelf)));
  std::string& saleEnd = request.account.texts.at(size_t(content.number(StoreTemplate_::salestring, shelf)));
  if (saleEnd.empty() || parseDate(saleEnd) + maxDelay < request.now) purchases = 0;
  const int64_t price = priceOf(content, shelf, boxes, purchases);
  if (request.hasPriceRisen(price)) return;
  pay(request, goodsType(content.number(StoreTemplate_::pricetype, shelf)), price);
  purchases += boxes;
  saleEnd = formatDate(request.now + saleTime);
  giveInStore(request, {goodsType::box, box, boxes});
}

void sellLimitedOffer(Request& request, int product) {
  std::string& offer = request.account[Text::premiumStore];
  if (item(offer, 1) == std::to_string(product)) setItem(offer, 2, "1");
}

// Draws new offers for a page of the store. VIP players can do this a few times a day.
void InitStore(Request& request) {
  if (request.isNewDay) return request.show(BT_::SimpleTextMessage, "UI_Store_NewOffers");
  const bool limited = request.number(0, 0, 1) == 0;
  int64_t& left = request.account[limited ? Number::VipBenefit_LimitStoreRefrash : Number::VipBenefit_DailyStoreRefrash];
  if (left < 1) refuse("SVR_TEXT_CANTBUY");
  --left;
  limited ? renewLimitedOffer(request) : renewOffersOfTheDay(request);
}

enum class Limit { none, aDay, aWeek, aMonth };

// Resets the limits of all products whose day, week or month is over.
void resetPurchaseLimits(Request& request) {
  const int64_t before = readDate(item(request.account[Text::dailyStore], 0)).value_or(0);
  const auto hasBegun = [&](Every length) {  // false if the date was ahead before
    return periodOf(length, before).number < periodOf(length, request.now).number;
  };
  const bool newWeek = hasBegun(Every::week), newMonth = hasBegun(Every::month);
  const auto isOver = [&](int64_t limit) {
    return Limit(limit) == Limit::aDay || (Limit(limit) == Limit::aWeek && newWeek) ||
           (Limit(limit) == Limit::aMonth && newMonth);
  };
  const Content& content = request.world.content;
  for (int row = 1; row <= content.rows(Table::GoldStoreTemplate); ++row)
    if (isOver(content.number(GoldStoreTemplate_::buytype, row)))
      setItem(request.account[Text::GoldStoreData], size_t(row), "0");
  for (int row = 1; row <= content.rows(Table::SpecialStoreTemplate); ++row)  // here, 1 means a limit for ever
    if (isOver(content.number(SpecialStoreTemplate_::BuyType, row) - 1))
      setItem(request.account[Text::SpecialStore], size_t(row), "0");
  for (int row = 1; row <= content.rows(Table::billingTemplate); ++row)
    if (isOver(content.number(billingTemplate_::buytype, row)))
      setItem(request.account[Text::binary_billing], size_t(content.number(billingTemplate_::binarybilling, row)), "0");
  if (newWeek)
    for (int row = 1; row <= content.rows(Table::guildstore); ++row)
      setItem(request.account[Text::binary_GuildStore], size_t(row), "0");
  renewOffersOfTheDay(request);
  renewLimitedOffer(request);
}

const Sales limitedOffer(sellLimitedOffer);
const NewDay day(resetPurchaseLimits);
const Answers answers{{Totalpacket_type::InitStore, InitStore},
                      {Totalpacket_type::OpenChestBox, OpenChestBox},
                      {Totalpacket_type::buyDailyStore, buyDailyStore},
                      {Totalpacket_type::buyGold, buyGold},
                      {Totalpacket_type::buySpecial, buySpecial}};

}  // namespace

void renewOffersOfTheDay(Request& request) {
  std::string offers = formatDate(request.now);
  for (int group : {1, 2, 2, 2, 3, 4}) offers += "#" + drawOffer(request, group);
  request.account[Text::dailyStore] = offers;
  request.show(BT_::UpdateStore);
}

// Draws a new limited offer: a big product that differs from the last one. The field after it says whether the player has
// bought it.
void renewLimitedOffer(Request& request) {
  constexpr int first = 34, last = 38;
  const std::string before = item(request.account[Text::premiumStore], 1);
  const int product = drawRow(request, Table::billingTemplate,
                              [&](int row) { return row >= first && row <= last && std::to_string(row) != before; });
  request.account[Text::premiumStore] = formatDate(request.now) + "#" + std::to_string(product) + "#0";
  request.show(BT_::UpdateStore);
}

}  // namespace server
