// Upgrades of the castle and the great hall, which cost essences.
#include "server/goods.h"
#include "server/quests.h"
#include "server/standing.h"
#include "wire/prices.h"

namespace server {
namespace {

// Updates the rate of idle gold, which depends on the levels of both buildings.
void updateIdleGoldStep(Request& request) {
  const Content& content = request.world.content;
  Account& account = request.account;
  for (int row = 1; row <= content.rows(Table::castleGold); ++row)
    if (account[Number::castleLv] >= content.number(castleGold_::castleLv, row) &&
        account[Number::greatHallLv] >= content.number(castleGold_::greatHallLv, row))
      account[Number::CastleGoldLv] = content.number(castleGold_::index, row);
}

void UpgradeCastle(Request& request) {
  const int type = request.number(0, 0, 1);
  const Content& content = request.world.content;
  int64_t& level = request.account[type == 0 ? Number::castleLv : Number::greatHallLv];
  const int next = wire::nextCastleLevel(content, type, level);
  if (next == 0) refuse("PB_TEXT_MAXLEVEL");
  const int64_t material = content.number(CastleEnchant_::materialtype, next);
  pay(request, goodsType(material), content.number(CastleEnchant_::materialvalue, next));
  ++level;
  updateIdleGoldStep(request);
  count(request, type == 0 ? Quest::upgradeCastle : Quest::upgradeHall);
  request.show(BT_::updateuserinfo);
  request.show(BT_::UpgradeUserCastle, std::to_string(type), std::to_string(material));
  requestPowerUpdate(request);
}

const Answers answers{{Totalpacket_type::UpgradeCastle, UpgradeCastle}};

}  // namespace
}  // namespace server
