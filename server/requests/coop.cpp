// Co-op: tickets, dice of the week, and the keys that its stages pay.
#include "server/coop.h"
#include "engine/format.h"
#include "server/battle_room.h"
#include "server/calendar.h"
#include "server/fights.h"
#include "server/goods.h"
#include "server/history.h"
#include "server/mentors.h"
#include "server/outcomes.h"
#include "server/quests.h"
#include "server/standing.h"
#include "wire/battle_pay.h"
#include "wire/prices.h"
#include "wire/record.h"

namespace server {
namespace {

using enum wire::ST_characterdata_int;

constexpr int coopLesson = 6;

int64_t coopKeys(const Content& content, int64_t stages) {
  return wire::coopKeys(stages, content.cell(Tunable::coopSetting, 2), content.cell(Tunable::coopSetting, 3));
}

// Returns this week's five kinds of dice, the same for everybody. They bring more keys.
std::vector<std::string> diceOfTheWeek(const Content& content, int64_t now) {
  std::vector<std::string> kinds;
  for (int row = 1; row <= content.rows(Table::DiceTemplate); ++row)
    if (content.cell(diceTemplate_::use, row) == "1" && content.number(diceTemplate_::grade, row) <= 4)
      kinds.push_back(std::to_string(row));
  std::mt19937 week(uint32_t(periodOf(Every::week, now).number));
  for (size_t i = 0; i < kinds.size(); ++i) std::swap(kinds[i], kinds[i + week() % (kinds.size() - i)]);
  kinds.resize(std::min<size_t>(kinds.size(), 5));
  return kinds;
}

bool isListed(const std::vector<std::string>& kinds, const Row& die) {
  return std::ranges::any_of(kinds, [&](const std::string& kind) { return isOfKind(die, kind); });
}

int64_t bonusOf(const Content& content, int64_t listed) {  // in hundredths of a percent
  return content.number(AddRewardTeamBattle_::AddRewardValue,
                        content.rowWith({{AddRewardTeamBattle_::BuffHeroCount, listed}}));
}

void getBuffList(Request& request) {
  std::string list = "0#0#0";
  for (const std::string& kind : diceOfTheWeek(request.world.content, request.now)) list += "#" + kind;
  request.show(BT_::UpdateBuffinfo, list);
}

// Puts all owned dice of the week into the deck, in place of others.
void changeDiceBuff(Request& request) {
  Account& account = request.account;
  const auto kinds = diceOfTheWeek(request.world.content, request.now);
  const auto listed = [&](const Row& die) { return isListed(kinds, die); };
  const DeckPage deck = deckPage(account, account[currentSelectDeckPage]);
  bool isChanged = false;
  for (const Row& die : account.dice.rows) {
    if (!listed(die) || holdsKind(account, deck, die[Dice::id])) continue;
    const auto other = std::ranges::find_if(deck, [&](int64_t held) {
      const Row* inDeck = account.dice.find(std::to_string(held));
      return !inDeck || !listed(*inDeck);
    });
    if (other == deck.end()) break;
    *other = parseLong(die[Dice::index]);
    isChanged = true;
  }
  if (!isChanged) refuse("SVR_TEXT_NODICEOFTHEWEEK");
  request.show(BT_::updatedeckinfo);
  requestPowerUpdate(request);
  request.show(BT_::UpdateChangeDiceBuff);
}

void CoopTicketUpdate(Request& request) {
  Account& account = request.account;
  const wire::TicketPrice price = wire::coopTicketPrice(request.world.content, account[buyCoopEnterCount]);
  if (price.diamonds < 1) refuse("SVR_TEXT_CANTBUY");
  const int tickets = request.number(1, 1, price.canBuyMany ? 99 : 1);
  if (request.hasPriceRisen(price.diamonds * tickets)) return;
  pay(request, goodsType::dia, price.diamonds * tickets);
  account[coop_enter] += tickets;
  account[buyCoopEnterCount] += tickets;
}

// Gives `base` marks for each use of a battle's result. Each use also takes the strongest buff left, which adds marks.
struct Marks {
  int64_t total = 0;
  goodsType buff = goodsType::none;  // the last one used
};
Marks giveMarks(Request& request, int64_t base, int64_t uses) {
  using enum goodsType;
  Marks marks{base * uses};
  for (int64_t use = 0; use < uses; ++use)
    if (const Buff buff = useBuff(request, base, {CoopMarkBuff_L, CoopMarkBuff_M, CoopMarkBuff_S}); buff.more > 0) {
      marks.total += buff.more;
      marks.buff = buff.type;
    }
  request.account[Number::CoopMark] += marks.total;
  return marks;
}

// The keys of a battle are shown with its result, and paid when the player leaves it. Extra tickets multiply them.
struct Keys {
  int64_t stages = 0, bonus = 0;
};
struct PendingReward {
  std::string battleId;  // of a battle against the computer; empty after a live one
  int64_t keys = 0, marks = 0;
  auto fields() { return std::tie(battleId, keys, marks); }
};
constexpr const char* pendingNote = "coopKeys";

void payKeys(Request& request, int64_t extraUses) {
  const std::string note = std::exchange(request.account.notes[pendingNote], "");
  if (note.empty()) return;
  const PendingReward pending = record::read<PendingReward>(note, '#');
  int64_t& pass = request.account[premiumPlus];
  give(request, {goodsType::card, int64_t(wire::keysForUses(pending.keys, extraUses, pass))});
  pass = std::max(pass - 1 - extraUses, int64_t(0));
  giveMarks(request, pending.marks, extraUses);
}

struct Battle {  // a finished one
  int wave;
  std::string partner;
  // The day on which it began: the ticket and the dice of the week are from that day, even if it ended after midnight.
  int64_t day;
  int64_t listed;  // number of dice of the week in the deck
};

// Returns the last stage that is paid: a third more than the player's five strongest dice reach. Those reach stage 20 at the
// start and stage 62 after half a year. Only a cheating program gets farther.
int maxPaidStage(const Content& content, const Account& account) {
  std::vector<double> strengths;
  for (const Row& die : account.dice.rows) strengths.push_back(strengthOf(content, die));
  std::ranges::sort(strengths, std::greater());
  strengths.resize(5);
  return 25 + int(3 * std::accumulate(strengths.begin(), strengths.end(), 0.0) / 5);
}

Keys earnKeys(Request& request, Battle battle) {
  auto& [wave, partner, day, listed] = battle;
  Account& account = request.account;
  payKeys(request, 0);  // for an earlier battle, whose result the player never left
  const bool hasPaid = day < request.now / dayMs;
  if (account[tutorialindex] == coopLesson) ++account[tutorialindex];
  else if (!hasPaid && account[coop_enter] > 0) --account[coop_enter];
  else if (!hasPaid) wave = 0;  // without a ticket, the battle pays nothing
  const auto other = request.world.accounts.load(partner);
  const Content& content = request.world.content;
  wave = std::min(wave, std::max(maxPaidStage(content, account), other ? maxPaidStage(content, *other) : 0));
  if (wave < 1) return {};
  const int64_t keys = coopKeys(content, wave),
                bonus = keys * bonusOf(content, listed) / 10000 + (account[premiumPlus] > 0 ? keys : 0);
  const std::string entry = addToHistory(request, "COOP", false, request.text(2), wave);
  if (wave > account[highWave]) {
    account[highWave] = wave;
    account.notes[farthestBattle] = entry;
  }
  count(request, Quest::wave, wave);
  countTogether(request, partner, wave);
  const int64_t base = 1 + wave / 10;
  const Marks marks = giveMarks(request, base, 1);
  account.notes[pendingNote] = record::write(PendingReward{std::string(request.text(3)), keys + bonus, base}, '#');
  request.show(BT_::AddBattleResultGridItem, "",
               formatText("{0}#{1}#{2}#{3}#{4}", marks.buff == goodsType::none ? 2 : 1, goodsType::CoopMark, marks.total,
                          base, marks.buff));
  giveExtra(request, goodsType::PenaltyMaterial, listed);  // bricks for castles, one for each die of the week
  return {keys, bonus};
}

Keys earnKeys(Request& request, const Outcome& live) {
  const int64_t day = live.began / dayMs;
  return earnKeys(request, {live.wave, live.partner, day, diceOfTheWeekInDeck(request, day)});
}

// Returns the keys for the battle that the request names.
Keys keysOfBattle(Request& request, int wave) {
  if (const auto fight = endFight(request, Fight::coop))
    return earnKeys(request, {possibleWaves(request, *fight, wave), "", fight->day, fight->detail});
  const auto live = request.text(3).empty() ? takeLastOutcome(request, Fight::coop) : std::nullopt;
  if (!live) refuse();  // already paid
  if (live->wave >= wire::minPaidStage) return earnKeys(request, *live);
  request.show(BT_::SimpleTextMessage, "SVR_TEXT_COOPSHORT");
  return {};
}

void BattleRewardCard(Request& request) {
  const int wave = request.number(0, 0, 10000);
  // 0: the lobby has already shown the last keys.
  const Keys keys = wave == 0 ? Keys() : keysOfBattle(request, wave);
  request.reply(keys.stages, keys.bonus);
}

void BattleRewardCardAddReward(Request& request) {
  Account& account = request.account;
  if (const std::string pending = account.note(pendingNote); pending.empty() || item(pending, 0) != request.text(3))
    return;  // a repeated request
  const int64_t wanted = request.text(1).empty() ? 0 : request.number(1, 0, 1000),
                allowed = request.world.content.number(vip_::BenefitValue8, int(account[vip])),
                extraUses = std::min({wanted, allowed, account[coop_enter]});
  account[coop_enter] -= extraUses;
  payKeys(request, extraUses);
}

// Pays the battles whose end the player has missed, now that they are back in the lobby. "1" means that the player claims
// the keys separately.
void getTempBattleReward(Request& request) {
  for (const int mode : {Fight::duel, Fight::coop}) payMissedOutcomes(request, mode);
  if (request.text(0) != "1") payKeys(request, 0);
}

void newTickets(Request& request) {
  Account& account = request.account;
  const int64_t tickets = account[coop_enter_Max] + request.world.content.number(vip_::BenefitValue2, int(account[vip]));
  account[coop_enter] = std::max(account[coop_enter], tickets);
  account[buyCoopEnterCount] = 0;
  getBuffList(request);  // a new week may have begun, too
}

const NewDay day(newTickets);
const Answers answers{{Totalpacket_type::getBuffList, getBuffList},
                      {Totalpacket_type::changeDiceBuff, changeDiceBuff},
                      {Totalpacket_type::CoopTicketUpdate, CoopTicketUpdate},
                      {Totalpacket_type::BattleRewardCard, BattleRewardCard},
                      {Totalpacket_type::BattleRewardCardAddReward, BattleRewardCardAddReward},
                      {Totalpacket_type::getTempBattleReward, getTempBattleReward}};

}  // namespace

void payMissedCoop(Request& request, const Outcome& battle) {
  if (battle.wave < wire::minPaidStage) return request.showBox("GM_BELL", "SVR_TEXT_BATTLEOVER");
  const Keys keys = earnKeys(request, battle);
  request.showBox("GM_BELL", "SVR_TEXT_COOPOVER", {toText(battle.wave), toText(keys.stages + keys.bonus)});
}

int64_t diceOfTheWeekInDeck(const Request& request, int64_t day) {
  const auto kinds = diceOfTheWeek(request.world.content, day * dayMs);
  const auto deck = currentDeck(request.account);
  return std::ranges::count_if(deck, [&](const Row& die) { return isListed(kinds, die); });
}

bool canPlayCoop(const Account& account) { return account[coop_enter] > 0 || account[tutorialindex] == coopLesson; }

}  // namespace server
