#include "server/billing.h"

#include "engine/date.h"
#include "engine/format.h"
#include "server/goods.h"
#include "server/guilds.h"

namespace server {
namespace {

constexpr const char* paidReceipts = "receipts";

std::vector<void (*)(Request&, int)>& saleHandlers() {
  static std::vector<void (*)(Request&, int)> all;
  return all;
}

int64_t benefitOf(const Request& request, int64_t level, vip_ column) {
  return level < 1 ? 0 : request.world.content.number(column, int(level));
}

// Resets how often VIP players can draw new offers today.
void renewVipBenefits(Request& request) {
  Account& account = request.account;
  account[Number::VipBenefit_LimitStoreRefrash] = benefitOf(request, account[Number::vip], vip_::BenefitValue4);
  account[Number::VipBenefit_DailyStoreRefrash] = benefitOf(request, account[Number::vip], vip_::BenefitValue5);
}

// Adds VIP points. The VIP level depends on all points ever earned.
void addPoints(Request& request, int64_t points) {
  Account& account = request.account;
  for (const Number sum : {Number::dailyChargePoint, Number::ContinueChargePoint, Number::billingChargePoint})
    account[sum] += points;
  const Content& content = request.world.content;
  int64_t level = 0;
  while (level < content.rows(Table::viptemplate) &&
         account[Number::billingChargePoint] >= content.number(vip_::point, int(level) + 1))
    ++level;
  const int64_t before = std::exchange(account[Number::vip], std::max(level, account[Number::vip]));
  if (account[Number::vip] == before) return;
  renewVipBenefits(request);
  constexpr vip_ tickets = vip_::BenefitValue2;
  account[Number::coop_enter] += benefitOf(request, level, tickets) - benefitOf(request, before, tickets);
  request.show(BT_::updatereachVip, std::to_string(before));
  request.show(BT_::updatevippopup);
}

// Counts a payment with real money, which opens further offers. Returns the present for the very first one.
std::string goodsForPaying(Request& request, int64_t won) {
  if (won < 1) return "";
  Account& account = request.account;
  account[Text::totalPrice] = std::to_string(readLong(account[Text::totalPrice]).value_or(0) + won);
  account.notes[shopped] = std::to_string(request.now / dayMs);
  if (std::exchange(account[Number::checkFirstBilling], 1) > 0) return "";
  return give(request, request.world.content.goodsIn(Tunable::firstBillingReward, 1));
}

// Counts a sale. Refuses the request if this player can't buy the product now.
void countSale(Request& request, int product) {
  const Content& content = request.world.content;
  if (const std::string_view place = content.cell(billingTemplate_::binarybilling, product); !place.empty())
    countPurchase(request.account[Text::binary_billing], size_t(parseInt(place)),
                  content.number(billingTemplate_::MaxBuyCount, product));
  for (const auto sold : saleHandlers()) sold(request, product);
}

// True if a receipt is valid: "product.account.number" is for one product and one account. The account is the player's id
// and its date of creation; older games send only the id. A real shop would be asked here whether it knows the receipt. The
// stand-in shop accepts them all.
bool isGenuine(const Request& request, std::string_view receipt, int product) {
  const auto isFor = [&](const std::string& account) {
    const std::string start = formatText("{0}.{1}.", product, account);
    return receipt.starts_with(start) && receipt.size() == start.size() + 32 &&
           receipt.find_first_not_of("0123456789abcdef", start.size()) == std::string_view::npos;
  };
  const Account& account = request.account;
  return request.world.standInShop && !request.world.content.cell(billingTemplate_::id, product).empty() &&
         (isFor(account.id + account[Text::createtime]) || isFor(account.id));
}

// Checks a purchase before the payment, so that nobody pays for something they can't get.
void checkPurchase(Request& request, int product) {
  if (!request.world.standInShop) refuse("UI_Payment_None");
  Account trialAccount = request.account;
  Request trial{request.world, trialAccount, request.now, request.values};
  countSale(trial, product);
  request.reply("", product);
}

// The game sends "product" before the payment. After it, the game repeats "product#receipt" until an answer names the
// receipt.
void buyitem(Request& request) {
  const auto parts = split(request.text(1), '#');
  const int product = readInt(parts[0]).value_or(0);
  if (parts.size() == 1) return checkPurchase(request, product);
  const std::string receipt(parts[1]);
  request.reply(receipt);
  std::string& paid = request.account.notes[paidReceipts];
  if (std::ranges::count(split(paid, '#'), receipt) > 0) return;
  if (!isGenuine(request, receipt, product)) refuse();
  addItem(paid, '#', receipt);
  sell(request, product);
}

const NewDay day(renewVipBenefits);
const Answers answers{{PACKETTYPE::PT_buyitem, buyitem}};

}  // namespace

Sales::Sales(void (*sold)(Request&, int)) { saleHandlers().push_back(sold); }

void sellNothingForMoney(Content& content) {
  const auto takeOut = [&](Column mark, const std::function<bool(int row)>& needsMoney) {
    for (int row = 1; row <= content.rows(mark.table); ++row)
      if (needsMoney(row)) content.set(mark, row, "");
  };
  const auto all = [](int) { return true; };
  takeOut(billingTemplate_::id, [&](int product) { return content.number(billingTemplate_::price, product) > 0; });
  takeOut(DailyCharge_::index, [&](int gift) { return content.number(DailyCharge_::needbilling, gift) > 0; });
  takeOut(ContinueCharge_::index, all);
  takeOut(trophyReward_::isVip, all);
  takeOut(vip_::Index, all);
  takeOut(StoreTabTemplate_::id, [&](int tab) { return content.cell(StoreTabTemplate_::prefab, tab) == "VIPPackGrid"; });
  content.set(systemDataTemplate_::value1, int(Tunable::firstBillingReward), "");
  for (int tab = 1; tab <= content.rows(Table::StoreTabTemplate); ++tab)  // it still sells gold for diamonds
    if (content.cell(StoreTabTemplate_::prefab, tab) == "DiamondPackGrid")
      content.set(StoreTabTemplate_::tabName_key, tab, "GOODS_NAME1");
  content.publish();
}

void sell(Request& request, int product) {
  using enum billingTemplate_;
  const Content& content = request.world.content;
  countSale(request, product);
  if (product == content.number(Tunable::DailySummonAndGrowPackageIndex, 3))
    request.account[Number::RoyalPassRewardCheck] = 1;

  const int64_t diamonds = request.account[Number::crystal];
  std::string won;
  const auto add = [&](const std::string& goods) {
    if (!goods.empty()) addItem(won, '&', goods);
  };
  for (const wire::Goods& goods : content.goodsIn(rewardType, product, 1)) add(give(request, goods));
  for (const wire::Goods& goods : content.goodsIn(uniqueRewardtype, product, 1)) add(give(request, goods));
  add(goodsForPaying(request, content.number(billingTemplate_::price, product)));
  addPoints(request, content.number(billingTemplate_::chargePoint, product));
  if (request.account[Number::crystal] > diamonds) request.react(ReactionType::NotEnoughDiaPopupDelete);
  request.react(ReactionType::buystore, won);
  request.show(BT_::UpdateStore);
}

}  // namespace server
