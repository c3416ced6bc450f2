// Packs whose rewards are claimed one by one: on each of many days, or for trophies.
#include "engine/date.h"
#include "engine/format.h"
#include "server/goods.h"
#include "server/quests.h"

namespace server {
namespace {

using enum MissionStoreTemplate_;

// Claims today's reward. The next one is available after midnight.
void claimOfToday(Request& request, std::string& progress, int64_t day) {
  if (readDate(item(progress, 0)).value_or(request.now) >= request.now || item(progress, 1) != std::to_string(day))
    refuse("PB_TEXT_AFTERGET");
  progress = formatDate(midnightAfter(request.now)) + "#" + std::to_string(day + 1);
  count(request, Quest::dailysummonreward);
}

// True for the last day of a pack. After claiming it, the player can buy the pack again.
bool isLastDay(const Content& content, int mission) {
  const auto cell = [&](MissionStoreTemplate_ column, int row) { return content.number(column, row); };
  return 0 == content.rowWhere(Table::MissionStoreTemplate, [&](int row) {
    return cell(selltype, row) == cell(selltype, mission) && cell(missionvalue, row) > cell(missionvalue, mission);
  });
}

void claimOnce(Request& request, const std::string& mission, bool reached) {
  std::string& claimed = request.account[Text::MissionStoreReward];
  if (std::ranges::count(split(claimed, '#'), mission) > 0) refuse("PB_TEXT_ALREADYGET");
  if (!reached) refuse("PB_TEXT_AFTERGET");
  addItem(claimed, '#', mission);
  count(request, Quest::dailydiareward);
}

void GetRewardMissionStore(Request& request) {
  const Content& content = request.world.content;
  Account& account = request.account;
  const int mission = request.number(0, 1, content.rows(Table::MissionStoreTemplate)),
            product = request.number(1, 1, content.rows(Table::billingTemplate));
  const auto cell = [&](MissionStoreTemplate_ column) { return content.number(column, mission); };
  if (content.goodsIn(billingTemplate_::rewardType, product) != wire::Goods(goodsType::missionstore, cell(selltype)))
    throw std::runtime_error("the mission belongs to another pack");
  const auto place = size_t(content.number(billingTemplate_::binarybilling, product));
  if (readInt(item(account[Text::binary_billing], place)).value_or(0) < 1) refuse("PB_TEXT_NOBUY");

  const auto slot = size_t(cell(linkdata));
  constexpr int64_t byTime = 1;
  if (cell(missiontype) == byTime) {
    claimOfToday(request, account.texts.at(slot), cell(missionvalue));
    if (isLastDay(content, mission)) setItem(account[Text::binary_billing], place, "0");
  } else {
    claimOnce(request, std::to_string(mission), account.numbers.at(slot) >= cell(missionvalue));
  }
  giveAndShow(request, content.goodsIn(rewardtype, mission));
  request.show(BT_::UpdateMissionStorePopUp, std::to_string(cell(selltype)),
               formatText("{0}#{1}", cell(missiontype), product));
}

const Answers answers{{Totalpacket_type::GetRewardMissionStore, GetRewardMissionStore}};

}  // namespace
}  // namespace server
