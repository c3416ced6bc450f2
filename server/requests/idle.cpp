// Gold that gathers while the player is away.
#include "engine/date.h"
#include "server/goods.h"
#include "server/quests.h"

namespace server {
namespace {

struct Pile {
  int64_t time;
  int64_t gold;
  double full;  // 1: no more gathers
};

Pile pileOf(const Request& request) {
  const Account& account = request.account;
  const Content& content = request.world.content;
  const int64_t grade = account[Number::grade];
  const int64_t since = parseDate(account[Text::IdleRewardTime]);
  const bool pass = parseDate(account[Text::SpecialIdleTime]) > since;  // what has gathered under it stays
  const int64_t longest = content.number(Tunable::autoBattle_Time, 1) + grade * content.number(Tunable::autoBattle_Time, 3) +
                          (pass ? content.number(Tunable::autoBattle_Time, 2) : 0);
  const int64_t time = std::clamp<int64_t>(request.now - since, 0, longest * minuteMs);
  int64_t percent = 10000 + (pass ? content.number(Tunable::autoBattle_Gold, 2) : 0) +
                    content.number(vip_::BenefitValue1, int(account[Number::vip]));
  for (int step = 1; step <= account[Number::CastleGoldLv]; ++step) percent += content.number(castleGold_::addper, step);
  const double rate =
      double(content.number(Tunable::autoBattle_Gold, 1) + grade * content.number(Tunable::autoBattle_Gold, 3)) / 10000;
  const double minutes = double(time) / minuteMs;
  return {time, int64_t(minutes * rate * double(percent) / 10000), longest ? minutes / double(longest) : 1};
}

std::string timeText(int64_t time) { return formatSpan(time, time < dayMs ? "hh:mm:ss" : "d.hh:mm:ss"); }

void GetCurrentIdleRewardAmount(Request& request) {
  const Pile pile = pileOf(request);
  request.reply(pile.gold < 1 ? 3 : pile.full > 0.66 ? 0 : pile.full > 0.33 ? 1 : 2);
}

void GetCurrentIdleReward(Request& request) {
  const Pile pile = pileOf(request);
  request.reply(timeText(pile.time), pile.gold);
}

void GetIdleReward(Request& request) {
  const Pile pile = pileOf(request);
  request.reply(timeText(pile.time), pile.gold);
  if (pile.gold < 1) return;
  give(request, {goodsType::gold, pile.gold});
  count(request, Quest::getIdle);
  request.account[Text::IdleRewardTime] = formatDate(request.now);
}

// Was the date ahead for a while, the gold still gathers from now on.
void followDate(Request& request) {
  std::string& since = request.account[Text::IdleRewardTime];
  if (parseDate(since) > request.now) since = formatDate(request.now);
}

const NewDay day(followDate);
const Answers answers{{Totalpacket_type::GetCurrentIdleRewardAmount, GetCurrentIdleRewardAmount},
                      {Totalpacket_type::GetCurrentIdleReward, GetCurrentIdleReward},
                      {Totalpacket_type::GetIdleReward, GetIdleReward}};

}  // namespace
}  // namespace server
