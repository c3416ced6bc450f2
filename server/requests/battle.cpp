// Duels, against the computer or another player: how they end and what they pay.
#include "engine/date.h"
#include "engine/format.h"
#include "server/battle_room.h"
#include "server/fights.h"
#include "server/goods.h"
#include "server/history.h"
#include "server/outcomes.h"
#include "server/quests.h"
#include "server/review.h"
#include "server/standing.h"
#include "server/videos.h"
#include "wire/duel_result.h"
#include "wire/record.h"

namespace server {
namespace {

using enum wire::ST_characterdata_int;
using wire::DuelResult;

constexpr int firstLesson = 0, secondLesson = 1, pvpLesson = 5;

void SetBattleInfo(Request&) {}  // nothing to do: the battle server knows who fights

void checkReconnect(Request& request) {
  const auto room = request.world.roomOf(request.account.id);
  const std::string battle = room ? room->reconnectData(request.account.id) : "";
  if (battle.empty()) refuse();
  request.reply(battle);
}

// True in the first tutorial duels. Beginners win trophies there even in defeat, because the next lesson claims a reward of
// the trophy road.
bool isInFirstLessons(const Account& account) { return account[tutorialindex] <= secondLesson; }

struct DuelEnd {
  Ending ending;
  bool tooSoon = false;  // the battle was too short to pay anything
};

// Daily limits against cheats: for all victories, which a program could collect; for victories over opponents who give up at
// once, perhaps friends; and for giving up or leaving at once, which would earn more gold in an hour than playing.
constexpr const char *victories = "victories of the day", *freeVictories = "victories without a fight",
                     *quickDefeats = "defeats without a fight";

bool exceedsDailyLimit(Account& account, const char* kind, int limit) {
  const int before = readInt(account.note(kind)).value_or(0);
  account.notes[kind] = std::to_string(before + 1);
  return before >= limit;
}
const NewDay day([](Request& request) {
  for (const char* kind : {victories, freeVictories, quickDefeats}) request.account.notes.erase(kind);
});

// Returns how a live duel ended. Those that end almost at once, because somebody gave up or both left, pay only ten times a
// day.
DuelEnd endOf(Account& account, const Outcome& live) {
  return {live.ending, live.ending == Ending::won ? live.wave < 1 && exceedsDailyLimit(account, freeVictories, 10)
                                                  : live.wave < 2 && exceedsDailyLimit(account, quickDefeats, 10)};
}

// Ends the battle that the request names, and returns its result; none if it is already paid. The server doesn't know the
// player's very first battle, because the game creates its opponent.
std::optional<DuelEnd> takeBattle(Request& request) {
  constexpr int64_t minVictoryTime = 21 * secondMs;  // even an undefended opponent lasts a little longer
  const Ending ending = item(request.text(0), 0) == "1" ? Ending::lost : Ending::won;
  if (const auto fight = endFight(request, Fight::duel)) {
    const int waves = possibleWaves(request, *fight, 3);
    const bool isShort = ending == Ending::won
                             ? fightDuration(request, *fight) < minVictoryTime
                             : waves < 1 || (waves < 3 && exceedsDailyLimit(request.account, quickDefeats, 10));
    const bool tooSoon = isShort && !isInFirstLessons(request.account);
    if (!tooSoon) updateOpponentsLead(request.account, ending == Ending::lost);
    return DuelEnd{ending, tooSoon};
  }
  if (!request.text(3).empty()) return {};
  if (const auto live = takeLastOutcome(request, Fight::duel)) return endOf(request.account, *live);
  return request.account[tutorialindex] == firstLesson ? std::optional(DuelEnd{ending}) : std::nullopt;
}

void advanceTutorial(Request& request) {
  int64_t& lesson = request.account[tutorialindex];
  if (lesson == firstLesson || lesson == secondLesson || lesson == pvpLesson) ++lesson;
  if (lesson == pvpLesson + 1) request.show(BT_::TutorialOpenEvent, "0");
}

// Returns the essence that a charm finds, plus what a lantern adds to it.
int64_t findEssence(Request& request, std::initializer_list<goodsType> charms, std::initializer_list<goodsType> lanterns) {
  const int64_t found = useBuff(request, request.world.content.number(Tunable::ElementalBuffValue, 1), charms).more;
  return found > 0 ? found + useBuff(request, found, lanterns).more : 0;
}

// Gives the extra rewards of a victory: marks of bravery, which banners increase, and essence.
void giveSpoils(Request& request) {
  using enum goodsType;
  const int64_t marks = request.world.content.number(Tunable::GainBraveMarkCountAtWin, 1);
  giveExtra(request, BraveMark, marks + useBuff(request, marks, {BraveMarkBuff_L, BraveMarkBuff_M, BraveMarkBuff_S}).more);
  giveExtra(request, FireEssence,
            findEssence(request, {ElementalBuff_Fire_L_Rate, ElementalBuff_Fire_M_Rate, ElementalBuff_Fire_S_Rate},
                        {ElementalBuff_Fire_L, ElementalBuff_Fire_M, ElementalBuff_Fire_S}));
  giveExtra(request, windEssence,
            findEssence(request, {ElementalBuff_Water_L_Rate, ElementalBuff_Water_M_Rate, ElementalBuff_Water_S_Rate},
                        {ElementalBuff_Water_L, ElementalBuff_Water_M, ElementalBuff_Water_S}));
}

int64_t trophiesOfVictory(Request& request) {
  const Content& content = request.world.content;
  const int64_t base = content.number(Tunable::trophyBase, 1),
                more = request.account[RoyalPassRewardCheck] * content.number(UserClassDataTemplate_::addvipTrophy, 1);
  return base + base * more / 100;
}

void giveVictoryRewards(Request& request, int64_t streak, bool isLesson) {
  count(request, Quest::battleWin);
  if (streak > 0) count(request, Quest::continueWin);
  giveSpoils(request);
  if (isLesson) return;
  if (streak == 2) askForReview(request);
  giveExtra(request, goodsType::card, request.world.content.number(Tunable::pvpAddGold, 2));
}

DuelResult withStreaks(const Account& account, DuelResult result) {
  result.winStreak = account[PVP_WinStreak];
  result.loseStreak = account[PVP_LoseStreak];
  return result;
}

DuelResult finishDuel(Request& request, const DuelEnd& end) {
  Account& account = request.account;
  const Content& content = request.world.content;
  const bool lost = end.ending == Ending::lost, isLesson = isInFirstLessons(account);
  if (end.tooSoon && !lost) return withStreaks(account, {});  // a defeat that comes too soon still counts

  const int64_t gold = end.tooSoon ? 0 : content.number(Tunable::pvpAddGold, 1);
  DuelResult result;
  result.battle = {!lost || isLesson ? trophiesOfVictory(request) : -content.number(Tunable::trophyBase, 1) / 2,
                   lost ? gold / 5 : gold};
  account[PVP_WinStreak] = lost ? 0 : account[PVP_WinStreak] + 1;
  account[PVP_LoseStreak] = lost ? account[PVP_LoseStreak] + 1 : 0;
  const int64_t streak = std::clamp<int64_t>(account[PVP_WinStreak] - 1, 0, content.number(Tunable::WinStreakMax, 1));
  result.streak = {streak, 10 * streak};
  result.burning.gold = burningBonus(request, result.battle.gold);
  ++account[lost ? losecount : wincount];
  account[duelsWon] += !lost;
  account[PvPCount] += !isLesson;  // only real duels; the computer plays slowly in the first ones
  const int64_t before = account[trophy], trophies = result.battle.trophies + streak;
  addTrophies(request, trophies);
  result.change = account[trophy] - before;
  give(request, {goodsType::gold, result.gold()});
  if (!lost) giveVictoryRewards(request, streak, isLesson || account[tutorialindex] == pvpLesson);
  advanceTutorial(request);
  addToHistory(request, "PVP", lost, request.text(2), trophies);
  if (result.battle.trophies > 0)
    request.react(ReactionType::rewardGainEffect, formatText("{0}#{1}", goodsType::trophy, trophies));
  return withStreaks(account, result);
}

// Pays a duel. If it was aborted, nobody has won or lost, and both get the gold of a defeat.
DuelResult finish(Request& request, const DuelEnd& end) {
  if (end.ending == Ending::won && exceedsDailyLimit(request.account, victories, 300))
    return withStreaks(request.account, {});
  if (end.ending != Ending::open) return finishDuel(request, end);
  const int64_t gold = end.tooSoon ? 0 : request.world.content.number(Tunable::pvpAddGold, 1) / 5;
  give(request, {goodsType::gold, gold});
  return withStreaks(request.account, {.battle = {.gold = gold}});
}

void BattleReward(Request& request) {
  const auto end = takeBattle(request);
  if (!end) refuse();
  const std::string result = record::write(finish(request, *end), ',');
  for (const auto value : split(result, ',')) request.reply(std::string(value));
}

const Answers answers{{Totalpacket_type::SetBattleInfo, SetBattleInfo},
                      {Totalpacket_type::checkReconnect, checkReconnect},
                      {Totalpacket_type::BattleReward, BattleReward}};

}  // namespace

void payMissedDuel(Request& request, const Outcome& duel) {
  const Account before = request.account;
  finish(request, endOf(request.account, duel));
  const char* const text = duel.ending == Ending::won    ? "SVR_TEXT_DUELWON"
                           : duel.ending == Ending::lost ? "SVR_TEXT_DUELLOST"
                                                         : "SVR_TEXT_DUELOPEN";
  const auto change = [&](Number number) {
    const int64_t more = request.account[number] - before[number];
    return (more > 0 ? "+" : "") + std::to_string(more);
  };
  request.showBox("GM_BELL", text, {change(trophy), change(money)});
}

}  // namespace server
