#include "server/quests.h"

#include "engine/format.h"
#include "server/goods.h"
#include "server/post.h"
#include "wire/prices.h"

namespace server {
namespace {

constexpr int attendance = 1, dailyQuestCount = 9, rentalLesson = 3;

bool canUpgradeADie(const Request& request) {
  using enum upgradeCostTemplate_;
  const Content& content = request.world.content;
  return std::ranges::any_of(request.account.dice.rows, [&](const Row& die) {
    const int64_t grade = content.number(diceTemplate_::grade, parseInt(die[Dice::id]));
    const int row = content.rowWith({{Grade, grade}, {DiceClass, parseLong(die[Dice::diceClass])}});
    const std::string_view cards = content.cell(UpgradeDiceCost, row);  // empty: this is its last level
    return !cards.empty() && parseLong(die[Dice::exp]) >= parseLong(cards) &&
           request.account[Number::money] >= content.number(UpgradeGoldCost, row);
  });
}

// True if the player can finish such a quest. In the first two classes, battles are too short for a die of five stars, but
// they bring enough cards and gold for an upgrade.
bool isFeasible(const Request& request, int row) {
  const Content& content = request.world.content;
  const bool isNew = request.account[Number::grade] <= 2;
  switch (Quest(content.number(DailyQuestRewardTemplate_::playType, row))) {
    case Quest::makestar: return !isNew || content.number(DailyQuestRewardTemplate_::needvalue, row) < 5;
    case Quest::heroLevelUp: return isNew || canUpgradeADie(request);
    default: return true;
  }
}

ListedQuest drawQuest(Request& request, const std::set<int64_t>& groups) {
  const Content& content = request.world.content;
  const int row = drawRow(request, Table::DailyQuestRewardTemplate, [&](int row) {
    return row != attendance && !groups.contains(content.number(DailyQuestRewardTemplate_::group, row)) &&
           isFeasible(request, row);
  });
  ListedQuest quest{.row = row};
  if (content.number(DailyQuestRewardTemplate_::playType, row) == int(Quest::withDice)) {
    auto dice = request.account.dice.rows;
    // Rented dice may expire, and hidden heroes may have to rest.
    std::erase_if(dice, [](const Row& die) { return isRented(die) || isHiddenHero(die); });
    quest.die = dice[size_t(request.world.randomBelow(int(dice.size())))][0];
  }
  return quest;
}

bool isDone(const Content& content, const ListedQuest& quest) {
  return quest.progress >= content.number(DailyQuestRewardTemplate_::MaxCount, quest.row);
}

std::vector<wire::Goods> goodsIn(const Content& content, int row, Column gold, Column dia, Column keys) {
  std::vector<wire::Goods> all;
  for (const auto& [type, column] : {std::pair{goodsType::gold, gold}, {goodsType::dia, dia}, {goodsType::card, keys}})
    if (const int64_t amount = content.number(column, row); amount > 0) all.emplace_back(type, amount);
  return all;
}

std::vector<wire::Goods> rewardOf(const Content& content, const ListedQuest& quest) {
  using enum DailyQuestRewardTemplate_;
  return goodsIn(content, quest.row, GoldReward, CrystalReward, CardReward);
}

std::vector<wire::Goods> boxOf(const Content& content, int box) {
  using enum dailyQusetGageRewardTemplate_;
  return goodsIn(content, box, gold, dia, card);
}

bool canClaimBox(const Account& account, const Content& content, int box) {
  const std::string_view needed = content.cell(dailyQusetGageRewardTemplate_::requiredPoint, box);
  return !needed.empty() && account[Number::dailyQuestPoint] >= parseInt(needed) &&
         item(account[Text::dailyQuestReward], size_t(box)) != "1";
}

// Sends the unclaimed rewards of finished quests, and of the boxes that their points open. The attendance reward isn't sent:
// players must claim it themselves.
void sendQuests(Request& request) {
  Account& account = request.account;
  const Content& content = request.world.content;
  std::vector<wire::Goods> left;
  for (const ListedQuest& quest : ListedQuest::readAll(account[Text::dailyQuestInfo])) {
    if (quest.row == attendance || quest.taken != "0" || !isDone(content, quest)) continue;
    account[Number::dailyQuestPoint] += content.number(DailyQuestRewardTemplate_::dailyPoint, quest.row);
    std::ranges::copy(rewardOf(content, quest), std::back_inserter(left));
  }
  for (int box = 1; box <= content.rows(Table::dailyQusetGageRewardTemplate); ++box)
    if (canClaimBox(account, content, box)) std::ranges::copy(boxOf(content, box), std::back_inserter(left));
  sendUnclaimed(request, left, "UI_DiceQuest_Title", "POST_LEFT_DESC");
}

void countGuideQuest(Request& request, Quest kind, int64_t amount, int64_t value) {
  constexpr int firstDuel = 5;  // the lesson in which the guide appears; practice duels don't count
  Account& account = request.account;
  if (account[Number::tutorialindex] < firstDuel) return;
  const Content& content = request.world.content;
  const int row = int(account[Number::curguidequestindex]);
  int64_t& progress = account[Number::curguidequestvalue];
  const int64_t goal = content.number(GuideQuest_::questvalue, row);
  if (content.number(GuideQuest_::questtype, row) != int(kind) || progress >= goal) return;
  if (kind == Quest::makestar && content.number(GuideQuest_::needvalue, row) != value) return;
  progress = std::min(saturatedSum(progress, amount), goal);
  if (progress == goal && row == rentalLesson) request.show(BT_::TutorialOpenEvent, "2");
}

// Completes the guide quest if it asks for an upgrade of a finished castle. Otherwise, the player couldn't get past it.
void countFinishedCastles(Request& request) {
  const auto isFinished = [&](int type, Number level) {
    return wire::nextCastleLevel(request.world.content, type, request.account[level]) == 0;
  };
  if (isFinished(0, Number::castleLv)) countGuideQuest(request, Quest::upgradeCastle, 1, 0);
  if (isFinished(1, Number::greatHallLv)) countGuideQuest(request, Quest::upgradeHall, 1, 0);
}

void newQuests(Request& request) {
  sendQuests(request);
  countFinishedCastles(request);  // for players who are already stuck there
  Account& account = request.account;
  std::string& list = account[Text::dailyQuestInfo];
  list = ListedQuest{.row = attendance, .progress = 1}.text();
  std::set<int64_t> groups;
  for (int i = 1; i < dailyQuestCount; ++i) {
    const ListedQuest quest = drawQuest(request, groups);
    if (quest.row == 0) break;
    groups.insert(request.world.content.number(DailyQuestRewardTemplate_::group, quest.row));
    list += "#" + quest.text();
  }
  account[Text::dailyQuestReward] = "0#0#0#0#0#0";
  account[Number::dailyQuestPoint] = 0;
  account[Number::dailyQuestResetAbleCount] = 1;
  request.show(BT_::UpdateQuest);
}

void claimQuest(Request& request, int place) {
  Account& account = request.account;
  const Content& content = request.world.content;
  std::string& list = account[Text::dailyQuestInfo];
  ListedQuest quest = ListedQuest::read(item(list, size_t(place)));
  if (quest.taken != "0") refuse("SVR_TEXT_ALREADYREWARD");
  if (!isDone(content, quest)) refuse("SVR_TEXT_NOTYETREWARD");
  quest.taken = "1";
  setItem(list, size_t(place), quest.text());
  account[Number::dailyQuestPoint] += content.number(DailyQuestRewardTemplate_::dailyPoint, quest.row);
  giveAll(request, rewardOf(content, quest));
  count(request, Quest::QuestClear);
  request.show(BT_::UpdateQuest, std::to_string(place), std::to_string(quest.row));
}

void claimGaugeBox(Request& request, int box) {
  Account& account = request.account;
  const Content& content = request.world.content;
  if (item(account[Text::dailyQuestReward], size_t(box)) == "1") refuse("SVR_TEXT_ALREADYREWARD");
  if (!canClaimBox(account, content, box)) refuse("SVR_TEXT_NOTYETREWARD");
  setItem(account[Text::dailyQuestReward], size_t(box), "1");
  giveAll(request, boxOf(content, box));
  request.show(BT_::UpdateQuest, "Gage", std::to_string(box));
}

void OnClickDailyQuestButton(Request& request) {
  if (request.isNewDay) return;  // it was yesterday's quest, and the game now shows today's
  request.number(1, 1, 2) == 1 ? claimQuest(request, request.number(0, 0, 99))
                               : claimGaugeBox(request, request.number(0, 1, 5));
}

void ResetQuest(Request& request) {
  if (request.isNewDay) return;
  Account& account = request.account;
  std::string& list = account[Text::dailyQuestInfo];
  const int place = request.number(0, 1, 99);  // the attendance quest can't be replaced
  const ListedQuest old = ListedQuest::read(item(list, size_t(place)));
  if (request.hasOfferChanged(toText(old.row))) return;
  if (account[Number::dailyQuestResetAbleCount] < 1) refuse("SVR_TEXT_CANTBUY");
  if (old.taken != "0") refuse("SVR_TEXT_ALREADYREWARD");
  std::set<int64_t> groups;
  for (const ListedQuest& other : ListedQuest::readAll(list))
    groups.insert(request.world.content.number(DailyQuestRewardTemplate_::group, other.row));
  const ListedQuest quest = drawQuest(request, groups);
  if (quest.row == 0) refuse("SVR_TEXT_CANTBUY");
  // The button is right beside "Claim": a wrong tap must not lose the reward.
  if (isDone(request.world.content, old)) claimQuest(request, place);
  setItem(list, size_t(place), quest.text());
  --account[Number::dailyQuestResetAbleCount];
  request.show(BT_::UpdateQuest);
}

// Returns kinds and how often each happened. The request has them in two lists, such as "1#3" and "20#1".
std::vector<std::pair<int, int64_t>> reportedIn(const Request& request) {
  const auto kinds = split(request.text(0), '#'), counts = split(request.text(1), '#');
  if (kinds.size() != counts.size()) throw std::runtime_error("kinds and counts differ in number");
  std::vector<std::pair<int, int64_t>> all;
  for (size_t i = 0; i < kinds.size(); ++i) {
    if (kinds[i].empty()) continue;
    all.emplace_back(parseInt(kinds[i]), parseLong(counts[i]));
    if (all.back().second < 0) throw std::runtime_error("a negative count");
  }
  return all;
}

// The game reports only what the server can't see.
void questClear(Request& request) {
  using enum wire::DailyQuestIndex_;
  static const std::set<Quest> reported{Play,     cooperatePlay, battlePlay,   withDice,  WithhumanDeck, WithunhumanDeck,
                                        playHall, playCastle,    normaldamage, cridamage, runedamage};
  if (request.text(0) == std::to_string(int(makestar))) return count(request, makestar, 1, request.number(1, 1, 7));
  for (const auto& [kind, amount] : reportedIn(request)) {
    if (!reported.contains(Quest(kind))) throw std::runtime_error("a quest that the game doesn't count");
    count(request, Quest(kind), amount);
  }
}

void killmonster(Request& request) {
  for (const auto& [monster, kills] : reportedIn(request)) {
    if (monster < 1 || monster > 8) throw std::runtime_error("a monster that doesn't exist");
    const Quest kinds[] = {Quest::NomarlMonster, Quest::MediumMonster, Quest::BigMonster, Quest::BossMonster};
    count(request, kinds[std::min(monster, 4) - 1], kills);
  }
}

void getGuideQuest(Request& request) {
  Account& account = request.account;
  const Content& content = request.world.content;
  const int row = int(account[Number::curguidequestindex]);
  const std::string_view goal = content.cell(GuideQuest_::questvalue, row);
  if (goal.empty() || account[Number::curguidequestvalue] < parseInt(goal)) refuse("SVR_TEXT_NOTYETREWARD");
  ++account[Number::curguidequestindex];
  account[Number::curguidequestvalue] = 0;
  countFinishedCastles(request);
  giveAndShow(request, content.goodsIn(GuideQuest_::rewardtype, row));
  if (row == rentalLesson) request.show(BT_::TutorialOpenEvent, "3");
  if (content.cell(GuideQuest_::questvalue, row + 1).empty())
    sendLetter(request, {{goodsType::selecttest, 1}, "POST_GUIDE_TITLE", "POST_GUIDE_DESC"});
  request.show(BT_::UpdateGuideQuest, "False");
}

const NewDay day(newQuests);
const Answers answers{{Totalpacket_type::OnClickDailyQuestButton, OnClickDailyQuestButton},
                      {Totalpacket_type::ResetQuest, ResetQuest},
                      {Totalpacket_type::questClear, questClear},
                      {Totalpacket_type::killmonster, killmonster},
                      {Totalpacket_type::getGuideQuest, getGuideQuest}};

}  // namespace

void countIn(const Content& content, std::string& list, const QuestTable& table, const PlayerAction& action, int64_t today) {
  auto quests = ListedQuest::readAll(list);
  for (size_t place = 0; place < quests.size(); ++place) {
    ListedQuest& quest = quests[place];
    if (quest.taken != "0" || content.number(table.kind, quest.row) != int(action.kind)) continue;
    if (today > 0 && content.number(EventQuestTemplate_::day, quest.row) > today) continue;
    if (action.kind == Quest::makestar && content.number(table.value, quest.row) != action.value) continue;
    quest.progress = std::min(saturatedSum(quest.progress, action.amount), content.number(table.goal, quest.row));
    setItem(list, place, quest.text());
  }
}

void count(Request& request, Quest kind, int64_t amount, int64_t value) {
  using enum DailyQuestRewardTemplate_;
  constexpr QuestTable ofTheDay{playType, MaxCount, needvalue};
  const PlayerAction action{kind, amount, value};
  countIn(request.world.content, request.account[Text::dailyQuestInfo], ofTheDay, action);
  countGuideQuest(request, kind, amount, value);
  countEvents(request, action);
}

}  // namespace server
