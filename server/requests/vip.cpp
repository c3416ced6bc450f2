// Each VIP level has a free gift and a cheap offer. Both can be taken once.
#include "server/goods.h"

namespace server {
namespace {

int pageOf(Request& request) {
  const int page = request.number(0, 1, request.world.content.rows(Table::viptemplate));
  if (request.account[Number::vip] < request.world.content.number(vip_::vip, page)) refuse("SVR_TEXT_CANTBUY");
  return page;
}

void giveAndShow(Request& request, int page, Text taken, vip_ goods) {
  if (item(request.account[taken], size_t(page)) == "1") refuse("SVR_TEXT_ALREADYBUY");
  setItem(request.account[taken], size_t(page), "1");
  request.react(ReactionType::buystore, giveAll(request, request.world.content.goodsIn(goods, page, 4)));
  request.show(BT_::updatevippopup, std::to_string(page));
  request.show(BT_::UpdateStore);  // updates its red dots
}

void getVipFreeReward(Request& request) { giveAndShow(request, pageOf(request), Text::vipFreereward, vip_::freert1); }

void buyVipSaleRewward(Request& request) {
  const int page = pageOf(request);
  pay(request, vip_::pricetype, page);
  giveAndShow(request, page, Text::vipSalereward, vip_::rt1);
}

const Answers answers{{Totalpacket_type::getVipFreeReward, getVipFreeReward},
                      {Totalpacket_type::buyVipSaleRewward, buyVipSaleRewward}};

}  // namespace
}  // namespace server
