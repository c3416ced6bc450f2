// The single battle and the battle against a live opponent: what it is announced with and what it pays.
#include "engine/format.h"
#include "server/goods.h"
#include "server/history.h"
#include "server/quests.h"
#include "server/standing.h"

namespace server {
namespace {

using Tunable = wire::systemDataTemplateID_;
using enum wire::ST_characterdata_int;

constexpr int firstLesson = 0, secondLesson = 1, pvpLesson = 5;

void SetBattleInfo(Request& request) {
  if (request.text(0) == "-1") return;  // the battle entry opened or closed
  request.account.notes["battle"] = request.text(0) == "0" ? "" : request.text(0);
}

bool fought(Account& account) {  // once for every battle that the server knows of
  const bool computer = std::exchange(account.notes["against the computer"], "") == "1";
  const bool player = !std::exchange(account.notes["battle"], "").empty();
  return computer || player || account[tutorialindex] == firstLesson;
}

void followTutorial(Request& request) {
  int64_t& lesson = request.account[tutorialindex];
  if (lesson == firstLesson || lesson == secondLesson || lesson == pvpLesson) ++lesson;
  if (lesson == pvpLesson + 1) request.show(BT_::TutorialOpenEvent, "0");
}

void giveBraveMarks(Request& request) {
  const int64_t marks = tunable(request.world.content, Tunable::GainBraveMarkCountAtWin, "value1");
  if (marks < 1) return;
  give(request, goodsType::BraveMark, marks);
  const std::string amount = std::to_string(marks);
  request.show(BT_::AddBattleResultGridItem, "",
               "2#" + std::to_string(int(goodsType::BraveMark)) + "#" + amount + "#" + amount + "#0");
}

// The header's values: trophies, gold and dia of the battle, of the winning streak and of the burning time,
// both streaks, trophies in the end. The result screen needs them all, also when the battle pays nothing.
void BattleReward(Request& request) {
  Account& account = request.account;
  const Content& content = request.world.content;
  const bool lost = item(request.text(0), 0) == "1";
  std::string& last = account.notes["result"];   // told again when its answer was lost
  if (!fought(account)) {
    if (last.empty()) last = "0#0#0#0#0#0#0#0#0#0#0#0";
    for (const auto value : split(last, '#')) request.reply(std::string(value));
    refuse("SVR_TEXT_ALREADYREWARD");
  }
  // Who learns to play wins trophies even in defeat: the next lesson takes a reward of the trophy road.
  const bool learns = account[tutorialindex] <= secondLesson;
  const int64_t base = tunable(content, Tunable::trophyBase, "value1"),
                gold = tunable(content, Tunable::pvpAddGold, "value1");
  const int64_t trophies = !lost || learns ? base : -base / 2, earned = lost ? gold / 5 : gold;
  account[PVP_WinStreak] = lost ? 0 : account[PVP_WinStreak] + 1;
  account[PVP_LoseStreak] = lost ? account[PVP_LoseStreak] + 1 : 0;
  const int64_t streak =
      std::clamp<int64_t>(account[PVP_WinStreak] - 1, 0, tunable(content, Tunable::WinStreakMax, "value1"));
  ++account[lost ? losecount : wincount];
  ++account[PvPCount];
  addTrophies(request, trophies + streak);
  give(request, goodsType::gold, earned + 10 * streak);
  if (!lost) {
    count(request, Quest::battleWin);
    if (streak > 0) count(request, Quest::continueWin);
    giveBraveMarks(request);
  }
  followTutorial(request);
  remember(request, "PVP", lost, request.text(2), trophies + streak);
  request.reply(trophies, earned, 0, streak, 10 * streak, 0, 0, 0, 0, account[PVP_WinStreak],
                account[PVP_LoseStreak], account[trophy]);
  last.clear();
  for (const std::string& value : request.header) last += (last.empty() ? "" : "#") + value;
  if (trophies > 0)
    request.react(ReactionType::rewardGainEffect,
                  std::to_string(int(goodsType::trophy)) + "#" + std::to_string(trophies + streak));
  request.show(BT_::updateuserinfo);
}

const Answers answers{{Totalpacket_type::SetBattleInfo, SetBattleInfo},
                      {Totalpacket_type::BattleReward, BattleReward}};

}  // namespace
}  // namespace server
