// Gold that gathers while the player is away.
#include "wire/idle.h"
#include "engine/date.h"
#include "server/goods.h"
#include "server/quests.h"

namespace server {
namespace {

struct IdleGold {
  int64_t time;
  int64_t gold;
  double full;  // 1: the limit is reached
};

// Returns the gold that has gathered. If its start lies in the future, it starts now: the date was ahead for a while, or
// summer time has just ended.
IdleGold idleGoldOf(Request& request) {
  Account& account = request.account;
  const int64_t since = std::min(parseDate(account[Text::IdleRewardTime]), request.now);
  account[Text::IdleRewardTime] = formatDate(since);
  const auto [maxTime, perMinute, share, vipBonus] =
      wire::idleGold(request.world.content, {.grade = account[Number::grade],
                                             .vip = account[Number::vip],
                                             .castles = account[Number::CastleGoldLv],
                                             .hasPass = parseDate(account[Text::SpecialIdleTime]) > since});
  const int64_t time = std::min(request.now - since, maxTime);
  return {time, int64_t(double(time) / minuteMs * perMinute * double(share + vipBonus) / 10000),
          maxTime ? double(time) / double(maxTime) : 1};
}

std::string timeText(int64_t time) { return formatSpan(time, time < dayMs ? "hh:mm:ss" : "d.hh:mm:ss"); }

void GetCurrentIdleRewardAmount(Request& request) {  // 0 to 3: a big, middle or small pile of gold in the lobby, or none
  const IdleGold idle = idleGoldOf(request);
  request.reply(idle.gold < 1 ? 3 : idle.full > 0.66 ? 0 : idle.full > 0.33 ? 1 : 2);
}

void GetCurrentIdleReward(Request& request) {
  const IdleGold idle = idleGoldOf(request);
  request.reply(timeText(idle.time), idle.gold);
}

void GetIdleReward(Request& request) {
  const IdleGold idle = idleGoldOf(request);
  request.reply(timeText(idle.time), idle.gold);
  if (idle.gold < 1) return;
  give(request, {goodsType::gold, idle.gold});
  count(request, Quest::getIdle);
  request.account[Text::IdleRewardTime] = formatDate(request.now);
}

const Answers answers{{Totalpacket_type::GetCurrentIdleRewardAmount, GetCurrentIdleRewardAmount},
                      {Totalpacket_type::GetCurrentIdleReward, GetCurrentIdleReward},
                      {Totalpacket_type::GetIdleReward, GetIdleReward}};

}  // namespace
}  // namespace server
