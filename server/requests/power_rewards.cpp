// The milestones of combat power: each pays once.
#include "server/goods.h"
#include "server/quests.h"

namespace server {
namespace {

void PT_CombatPower_Reward(Request& request) {
  const Content& content = request.world.content;
  const int row = request.number(0, 1, content.rows(Table::CombatPowerTemplate));
  std::string& states = request.account[Text::CombatPowerReward];
  if (item(states, size_t(row)) == "1") refuse("SVR_TEXT_ALREADYREWARD");
  if (request.account[Number::highCombatPower] < content.number(CombatPowerRewardTemplate_::CombatPower, row))
    refuse("SVR_TEXT_NOTYETREWARD_LACKPOWER");
  setItem(states, size_t(row), "1");
  giveAndShow(request, content.goodsIn(CombatPowerRewardTemplate_::RewardType, row));
  count(request, Quest::powerreward);
}

const Answers answers{{PACKETTYPE::PT_CombatPower_Reward, PT_CombatPower_Reward}};

}  // namespace
}  // namespace server
