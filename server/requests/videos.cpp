// Rewards for watching videos. There is a daily limit, and each kind has a cooldown.
#include "wire/videos.h"

#include "engine/date.h"
#include "server/goods.h"
#include "server/offers.h"
#include "server/videos.h"

namespace server {
namespace {

using wire::VideoReward;

bool isOver(Request& request, VideoReward reward) {
  return readDate(item(request.account[Text::adsCoolTime], size_t(reward))).value_or(0) <= request.now;
}

int64_t cooldownAfter(Request& request, VideoReward reward) {
  constexpr int64_t usual = 30;
  // Burning time can be earned again when it is over.
  const bool burns = reward == VideoReward::burningTime;
  return (burns ? request.world.content.number(Tunable::burningCoolTIme, 1) : usual) * minuteMs;
}

void comfort(Request& request) {
  Account& account = request.account;
  const Content& content = request.world.content;
  int64_t& today = account[Number::DailyHelpBoxMax];
  if (account[Number::PVP_LoseStreak] < wire::defeatsToComfort || today >= content.number(Tunable::MentalBox, 3))
    refuse("SVR_TEXT_ALREADYREWARD");
  ++today;
  const auto boxOf = [&](int64_t grade) { return content.cell(UserClassDataTemplate_::mentalBox, int(grade)); };
  const int usual = int(content.number(Tunable::MentalBox, 2));
  giveAndShow(request, {goodsType::box, wire::comfortBoxOf(boxOf(account[Number::grade]), boxOf(1), usual)});
}

void advertising_checkinit(Request& request) {
  const auto reward = VideoReward(request.number(0, 0, int(VideoReward::burningTime)));
  int64_t& today = request.account[Number::DailyAdvertisingMax];
  if (!isOver(request, reward) || today >= request.world.content.number(Tunable::DailyAdvertisingMax, 1))
    refuse("SVR_TEXT_NOTYETREWARD");
  switch (reward) {
    case VideoReward::limitedOffer: renewLimitedOffer(request); break;
    case VideoReward::offersOfTheDay: renewOffersOfTheDay(request); break;
    case VideoReward::comfortBox: comfort(request); break;
    case VideoReward::coopTicket: giveAndShow(request, {goodsType::cooperate10, 1}); break;
    case VideoReward::burningTime:
      request.account[Number::isBurning] = 1;
      request.show(BT_::SimpleTextMessage, "SVR_TEXT_BURNING");
  }
  ++today;
  setItem(request.account[Text::adsCoolTime], size_t(reward), formatDate(request.now + cooldownAfter(request, reward)));
}

void newDay(Request& request) {
  request.account[Number::DailyAdvertisingMax] = 0;
  request.account[Number::DailyHelpBoxMax] = 0;
}

const NewDay day(newDay);
const Answers answers{{PACKETTYPE::PT_advertising_checkinit, advertising_checkinit}};

}  // namespace

int64_t burningBonus(Request& request, int64_t gold) {
  int64_t& burns = request.account[Number::isBurning];
  if (isOver(request, VideoReward::burningTime)) burns = 0;
  return burns > 0 ? gold * request.world.content.number(Tunable::burningReward, 1) / 10000 : 0;
}

}  // namespace server
