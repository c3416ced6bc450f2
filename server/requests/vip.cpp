// Each VIP level has a gift and a cheap offer, both once.
#include "server/goods.h"

namespace server {
namespace {

constexpr const char* levels = "viptemplate";

int pageOf(Request& request) {
  const int page = request.number(0, 1, request.world.content.rows(levels));
  if (request.account[Number::vip] < request.world.content.number(levels, page, "vip")) refuse("SVR_TEXT_CANTBUY");
  return page;
}

void hand(Request& request, int page, Text taken, const std::string& type, const std::string& value) {
  if (item(request.account[taken], size_t(page)) == "1") refuse("SVR_TEXT_ALREADYBUY");
  setItem(request.account[taken], size_t(page), "1");
  request.react(ReactionType::buystore, giveAll(request, goodsIn(request.world.content, levels, page, 4, type, value)));
  request.show(BT_::updatevippopup, std::to_string(page));
  request.show(BT_::UpdateStore);  // its red dots
}

void getVipFreeReward(Request& request) { hand(request, pageOf(request), Text::vipFreereward, "freert", "freerv"); }

void buyVipSaleRewward(Request& request) {
  const int page = pageOf(request);
  const auto cell = [&](const char* column) { return request.world.content.number(levels, page, column); };
  pay(request, goodsType(cell("pricetype")), cell("price"));
  hand(request, page, Text::vipSalereward, "rt", "rv");
}

const Answers answers{{Totalpacket_type::getVipFreeReward, getVipFreeReward},
                      {Totalpacket_type::buyVipSaleRewward, buyVipSaleRewward}};

}  // namespace
}  // namespace server
