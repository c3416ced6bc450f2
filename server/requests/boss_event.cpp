// The boss event. Each week, all players hunt a different boss, in any kind of battle.
#include "engine/format.h"
#include "server/events.h"
#include "server/goods.h"
#include "server/post.h"

namespace server {
namespace {

constexpr int firstBoss = 4, bosses = 5;  // rows of MonsterTemplate

struct Goal {
  int kills;
  goodsType reward;
  int amount;
};
constexpr Goal goals[] = {{3, goodsType::gold, 1000}, {10, goodsType::composeStone, 20}, {30, goodsType::dia, 50}};

wire::Goods rewardOf(const Goal& goal) { return {goal.reward, goal.amount}; }

int bossOf(int64_t now) { return firstBoss + int(periodOf(Every::week, now).number % bosses); }

constexpr const char *latest = "hunt", *earlier = "earlier hunt";

// Returns a player's progress this week, such as "2973#12#1#0#0": the week, the kills, and which goals are paid. If the date
// was wrong for a while, this week's progress is in the earlier note.
std::string hunt(Request& request) {
  const std::string week = std::to_string(periodOf(Every::week, request.now).number);
  for (const char* note : {latest, earlier})
    if (const std::string hunt = request.account.note(note); item(hunt, 0) == week) return hunt;
  return week + "#0#0#0#0";
}

bool isPaid(const std::string& hunt, size_t place) { return item(hunt, 2 + place) == "1"; }
bool isReached(const std::string& hunt, size_t place) { return parseInt(item(hunt, 1)) >= goals[place].kills; }

void showHunt(Request& request) {
  const std::string now = hunt(request);
  request.show(BT_::UpdateBossEventInfo, "2", item(now, 1));
  request.show(BT_::UpdateBossEventInfo, "3", item(now, 2) + "#" + item(now, 3) + "#" + item(now, 4));
}

void getBossEventInfo(Request& request) {
  request.show(BT_::UpdateBossEventInfo, "1", bossEvent(request.now));
  showHunt(request);
}

void addBossMonster(Request& request) {
  if (request.number(0, firstBoss, firstBoss + bosses - 1) != bossOf(request.now)) return;  // the week has just ended
  std::string now = hunt(request);
  setItem(now, 1, std::to_string(parseInt(item(now, 1)) + 1));
  request.account.notes[latest] = now;
}

void getBossEventReward(Request& request) {
  const size_t place = size_t(request.number(0, 0, std::size(goals) - 1));
  std::string now = hunt(request);
  if (isPaid(now, place)) refuse("SVR_TEXT_ALREADYREWARD");
  if (!isReached(now, place) && request.isNewDay) return;  // it was last week's goal, which comes by post
  if (!isReached(now, place)) refuse("SVR_TEXT_NOTYETREWARD");
  setItem(now, 2 + place, "1");
  request.account.notes[latest] = now;
  giveAndShow(request, rewardOf(goals[place]));
  showHunt(request);
  request.show(BT_::UpdateBossEventInfo, "4");
}

void newDate(Request& request) {
  const std::string now = hunt(request);
  std::string before = std::exchange(request.account.notes[latest], now);
  if (!before.empty() && before != now) {  // a new week has begun
    std::vector<wire::Goods> left;
    for (size_t place = 0; place < std::size(goals); ++place) {
      if (!isReached(before, place) || isPaid(before, place)) continue;
      left.push_back(rewardOf(goals[place]));
      setItem(before, 2 + place, "1");
    }
    sendUnclaimed(request, left, "POST_EVENT_TITLE", "POST_LEFT_DESC");
    request.account.notes[earlier] = before;
  }
  getBossEventInfo(request);
}

const NewDate date(newDate);
const Answers answers{{Totalpacket_type::getBossEventInfo, getBossEventInfo},
                      {Totalpacket_type::addBossMonster, addBossMonster},
                      {Totalpacket_type::getBossEventReward, getBossEventReward}};

}  // namespace

std::string bossEvent(int64_t now) {
  const Period week = periodOf(Every::week, now);
  std::string text = formatText("{0}#{1}#0##event_boss#{2}", week.number, week.text('#'), bossOf(now));
  for (const auto& [kills, reward, amount] : goals) text += formatText("#{0}#{1}&{2}", kills, reward, amount);
  return text;
}

}  // namespace server
