// Limited-time offers: packages, refund boxes, purchase gifts and the limited shop.
#include "server/offers.h"

#include "engine/date.h"
#include "engine/format.h"
#include "server/billing.h"
#include "server/goods.h"
#include "server/post.h"

namespace server {
namespace {

std::string asText(int64_t number) { return std::to_string(number); }

// Returns which of a tunable's values this is, from 1; 0: none.
int placeOf(const Content& content, Tunable row, int64_t value, int values) {
  for (int place = 1; place <= values; ++place)
    if (content.number(row, place) == value) return place;
  return 0;
}

// Packages that are sold step by step. Players who have paid get theirs even if the offer has ended meanwhile.

void sellStep(Request& request, int product) {
  constexpr int steps = 4;
  const Content& content = request.world.content;
  const int step = placeOf(content, Tunable::orderPacakge, product, steps);
  if (step == 0) return;
  std::string& offer = request.account[Text::orderPacakge];
  if (item(offer, 1) != asText(product)) refuse("SVR_TEXT_BUYBEFOREITEM");
  if (step < steps) setItem(offer, 1, asText(content.number(Tunable::orderPacakge, step + 1)));
}

void sellDay(Request& request, int product) {
  const Content& content = request.world.content;
  const int day = placeOf(content, Tunable::firstPack, product, 3);
  if (day == 0) return;
  const int64_t spent = readLong(request.account[Text::totalPrice]).value_or(0);
  if (spent < content.number(AccumulateBilling_::needbilling1, day)) refuse("SVR_TEXT_CANTBUY");
}

// Refund boxes. Each slot contains "state*date of the refund".

constexpr std::string_view bought = "1", refunded = "2";

Tunable refundRow(int slot) { return Tunable(int(Tunable::zeroStore1) + slot); }

void setSlot(Request& request, int slot, const std::string& state) {
  setItem(request.account[Text::FreePackageState], size_t(slot), state);
  request.show(BT_::UpdateFreePackage);
}

void getReturnPackage(Request& request) {
  const int slot = request.number(0, 0, 2);
  const std::string state = item(request.account[Text::FreePackageState], size_t(slot));
  if (item(state, 0, '*') == refunded) refuse("SVR_TEXT_AFTERRETURN");
  if (item(state, 0, '*') != bought) refuse("SVR_TEXT_BEFOREBUYRETURN");
  if (parseDate(item(state, 1, '*')) > request.now) refuse("SVR_TEXT_BEFORETIMERETURN");
  giveAndShow(request, request.world.content.goodsIn(refundRow(slot), 2));
  setSlot(request, slot, std::string(refunded) + "*0");
}

// Gifts for purchases, today and in total

struct Gifts {
  Column place, needed, first;  // place among the claimed gifts; points needed; first of the goods
  const char* tab;
  Text claimed;
  Number points;
  int rows(const Content& content) const { return content.rows(place.table); }
};
constexpr Gifts today{DailyCharge_::todayindex, DailyCharge_::needbilling, DailyCharge_::rewardtype1, "0",
                      Text::dailycharge,        Number::dailyChargePoint};
constexpr Gifts inAll{ContinueCharge_::todayindex, ContinueCharge_::needbilling, ContinueCharge_::rewardtype1, "1",
                      Text::Continuecharge,        Number::ContinueChargePoint};

void showGifts(Request& request, const Gifts& gifts) { request.show(BT_::updatechargepopup, gifts.tab, "1", "0"); }

size_t placeOf(const Content& content, const Gifts& gifts, int row) { return size_t(content.number(gifts.place, row)); }

std::vector<wire::Goods> goodsOf(const Content& content, const Gifts& gifts, int row) {
  std::vector<wire::Goods> all;
  for (int reward = 0; reward < 10; ++reward) {
    const Column type = gifts.first + 2 * reward;
    if (const std::string_view kind = content.cell(type, row); !kind.empty())  // a light effect may follow the type
      all.emplace_back(goodsType(parseInt(item(kind, 0))), content.number(type + 1, row));
  }
  return all;
}

void claim(Request& request, const Gifts& gifts) {
  const Content& content = request.world.content;
  const int row = request.number(0, 1, gifts.rows(content));
  const size_t place = placeOf(content, gifts, row);
  std::string& claimed = request.account[gifts.claimed];
  if (item(claimed, place) == "1") refuse("SVR_TEXT_ALREADYREWARD");
  if (request.account[gifts.points] < content.number(gifts.needed, row))
    return showGifts(request, gifts);  // a new day has begun, and the game now shows it
  setItem(claimed, place, "1");
  request.react(ReactionType::buystore, giveAll(request, goodsOf(content, gifts, row)));
  showGifts(request, gifts);
}

// Sends gifts for yesterday's purchases that weren't claimed. The free daily gift isn't sent: players must claim it
// themselves.
void sendGiftsOfTheDay(Request& request) {
  const Content& content = request.world.content;
  std::vector<wire::Goods> left;
  for (int row = 1; row <= today.rows(content); ++row) {
    const int64_t needed = content.number(today.needed, row);
    if (needed > 0 && request.account[today.points] >= needed &&
        item(request.account[today.claimed], placeOf(content, today, row)) != "1")
      std::ranges::move(goodsOf(content, today, row), std::back_inserter(left));
  }
  sendUnclaimed(request, left, "UI_Charge_Title", "POST_LEFT_DESC");
}

void getChargeInfo(Request& request) { showGifts(request, today); }
void getDailyChargeReward(Request& request) { claim(request, today); }
void getContinueChargeReward(Request& request) { claim(request, inAll); }

// The limited shop

bool isInLimitedShop(const Request& request, int product) {
  const Content& content = request.world.content;
  const int row = content.rowWith({{DailyStoreTemplate_::BillingID, product}});
  return row > 0 && parseDate(content.cell(DailyStoreTemplate_::StartDate, row)) <= request.now &&
         request.now < parseDate(content.cell(DailyStoreTemplate_::EndDate, row));
}

void buyRuradOrozStore(Request& request) {
  const Content& content = request.world.content;
  const int product = request.number(0, 1, content.rows(Table::billingTemplate));
  if (content.number(billingTemplate_::price, product) > 0 || !isInLimitedShop(request, product))
    throw std::runtime_error("that isn't given away");
  sell(request, product);
}

void renewLimitedShop(Request& request, int product) {
  if (isInLimitedShop(request, product)) request.react(ReactionType::RuradOrozStore);
}

void newDay(Request& request) {
  sendGiftsOfTheDay(request);
  request.account[today.claimed] = "0";
  request.account[today.points] = 0;
  beginOffers(request);
}

const NewDay day(newDay);
const Sales steps(sellStep), days(sellDay), limitedShop(renewLimitedShop);
const Answers answers{{Totalpacket_type::getReturnPackage, getReturnPackage},
                      {Totalpacket_type::getChargeInfo, getChargeInfo},
                      {Totalpacket_type::getDailyChargeReward, getDailyChargeReward},
                      {Totalpacket_type::getContinueChargeReward, getContinueChargeReward},
                      {Totalpacket_type::buyRuradOrozStore, buyRuradOrozStore}};

}  // namespace

void beginOffers(Request& request) {
  Account& account = request.account;
  const Content& content = request.world.content;
  if (!account[Text::FreePackage].empty() || account[Number::grade] < content.number(Tunable::FreePackageOpen, 3)) return;
  const std::string end = formatDate(request.now + 7 * dayMs);
  account[Text::FreePackage] = account[Text::firstPacakge] = end;
  account[Text::orderPacakge] = end + "#" + asText(content.number(Tunable::orderPacakge, 1));
  account[Text::FreePackageState] = "0*0#0*0#0*0#";
  request.react(ReactionType::PackageButtonEffectInLobby);
}

void payRefundBox(Request& request, int shelf) {
  const Content& content = request.world.content;
  int slot = 0;
  while (slot < 3 && content.number(refundRow(slot), 1) != shelf) ++slot;
  if (slot == 3) throw std::runtime_error("a box that isn't sold alone");
  if (readDate(request.account[Text::FreePackage]).value_or(0) <= request.now) refuse("PB_TEXT_SELLOVER");
  if (item(item(request.account[Text::FreePackageState], size_t(slot)), 0, '*') != "0") refuse("SVR_TEXT_ALREADYBUY");
  pay(request, StoreTemplate_::pricetype, shelf);
  setSlot(request, slot, std::string(bought) + "*" + formatDate(request.now + dayMs));
}

}  // namespace server
