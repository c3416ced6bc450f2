#include "standing.h"

#include "engine/format.h"
#include "offers.h"
#include "quests.h"
#include "runes.h"

namespace server {
namespace {

int64_t needed(const Content& content, int64_t grade) {  // to leave this class; 0: it is the last
  return content.number("UserClassDataTemplate", int(grade), "NeedNextTrophy");
}

void followClass(Request& request) {
  Account& account = request.account;
  const Content& content = request.world.content;
  int64_t& grade = account[Number::grade];
  const int64_t before = std::exchange(grade, classAt(content, account[Number::trophy]));
  if (grade == before) return;
  request.show(BT_::UpdateActLobby);  // the land belongs to the class
  request.react(ReactionType::userclassup,
                (grade > before ? "1#" : "-1#") + std::to_string(before) + "#" + std::to_string(grade));
  recountPower(request);
  if (grade > before) count(request, Quest::ClessArrive);
  beginOffers(request);
}

}  // namespace

void addTrophies(Request& request, int64_t amount) {
  Account& account = request.account;
  int64_t& trophies = account[Number::trophy];
  trophies = std::max<int64_t>(trophies + amount, 0);
  for (const Number best : {Number::highTrophy, Number::missionWinCount})  // of the season, and ever
    account[best] = std::max(account[best], trophies);
  if (amount > 0) count(request, Quest::trophy, amount);
  followClass(request);
  followTrophyRoad(request);
}

void followTrophyRoad(Request& request) {
  constexpr const char* table = "trophyRewardTemplate";
  Account& account = request.account;
  const Content& content = request.world.content;
  const std::string group = item(account[Text::SeasonData], 6);
  for (int row = 1; row <= content.rows(table); ++row) {
    if (content.cell(table, row, "group") != (group.empty() ? "0" : group)) continue;
    if (content.number(table, row, "Score") > account[Number::highTrophy]) break;
    for (Text track : {Text::trophyreward, Text::vipTrophyReward})
      if (item(account[track], size_t(row)) == "0") setItem(account[track], size_t(row), "1");
  }
}

int64_t classAt(const Content& content, int64_t trophies) {
  int64_t grade = 1;
  while (needed(content, grade) > 0 && trophies >= needed(content, grade)) ++grade;
  return grade;
}

int64_t notePower(Account& account, const Content& content) {
  const int64_t power = combatPower(account, content);
  setItem(account[Text::CombatPower], 0, std::to_string(power));
  account[Number::highCombatPower] = std::max(account[Number::highCombatPower], power);
  return power;
}

void recountPower(Request& request) { request.react(ReactionType::combatPowerReturnServer, "0"); }

DeckPage deckPage(Account& account, int64_t page) { return DeckPage(&account.numbers.at(size_t(5 * page + 5)), 5); }

bool holdsKind(const Account& account, DeckPage page, std::string_view kind) {
  return std::ranges::any_of(page, [&](int64_t key) {
    const Row* die = account.dice.find(std::to_string(key));
    return die && (*die)[Dice::id] == kind;
  });
}

bool isDeck(const Content& content, std::string_view deck) {
  const auto exists = [&](const char* table, const char* column, std::string_view row) {
    return !content.cell(table, readInt(row).value_or(0), column).empty();
  };
  return std::ranges::all_of(split(deck, '&'), [&](std::string_view die) {
    const std::string skin = item(die, 1, '*');
    return die.empty() || (exists("DiceTemplate", "grade", item(die, 0, '*')) &&
                           (skin.empty() || skin == "0" || exists("SkinDiceTemplate", "SkinGrade", skin)));
  });
}

std::vector<Row> currentDeck(const Account& account) {
  std::vector<Row> deck;
  const size_t first = size_t(5 * account[Number::currentSelectDeckPage] + 5);
  for (size_t slot = first; slot < first + 5; ++slot)
    if (const Row* die = account.dice.find(std::to_string(account.numbers.at(slot)))) deck.push_back(*die);
  return deck;
}

int64_t criticalDamage(const Account& account) {
  int64_t critical = 100;
  for (const Row& die : account.dice.rows) critical += parseInt(die[Dice::criticalDamage]);
  return critical;
}

std::string firstCritical(const Content& content) {
  return std::to_string(content.number("CriDmg_by_UpgradeTemplate", 1, "Increase_criDmg"));
}

int64_t skinPower(const Account& account, const Content& content) {
  constexpr const char* table = "SkinDiceEnhanceTemplate";
  int64_t power = 0;
  for (const Row& skin : account.skins.rows) {
    const std::string& grade = content.cell("SkinDiceTemplate", parseInt(skin[Skins::ID]), "SkinGrade");
    const int row = content.rowWhere(table, [&](int row) {
      return content.cell(table, row, "Grade") == grade && content.cell(table, row, "Level") == skin[Skins::SKIN_LEVEL];
    });
    power += content.number(table, row, "CombatPower");
  }
  return power;
}

int64_t combatPower(const Account& account, const Content& content) {
  int64_t power = 0;
  for (const Row& die : currentDeck(account)) {
    const std::string& grade = content.cell("DiceTemplate", parseInt(die[Dice::id]), "grade");
    if (!grade.empty())
      power += parseInt(die[Dice::diceClass]) * tunable(content, Tunable::CombatPower_LevelUp, ("value" + grade).c_str());
  }
  power += criticalDamage(account) * tunable(content, Tunable::CombatPower_Critical, "value1");
  power += (account[Number::castleLv] + account[Number::greatHallLv]) *
           tunable(content, Tunable::CombatPower_CastleLevel, "value1");
  power += account[Number::trophy] / 100 * tunable(content, Tunable::CombatPower_UserTrophy, "value1");
  power += account[Number::grade] * tunable(content, Tunable::CombatPower_UserClass, "value1");
  return power + runePower(account, content) + skinPower(account, content);
}

int64_t firstClass(const Content& content, const std::string& diceKind) {
  const std::string& grade = content.cell("DiceTemplate", parseInt(diceKind), "grade");
  return grade.empty() ? 1 : std::max<int64_t>(tunable(content, Tunable::DiceClassInitValue, ("value" + grade).c_str()), 1);
}

int64_t tunable(const Content& content, Tunable row, const char* column) {
  return content.number("SystemDataTemplate", int(row), column);
}

}  // namespace server
