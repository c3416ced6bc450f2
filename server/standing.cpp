#include "standing.h"

#include "engine/format.h"
#include "offers.h"
#include "quests.h"
#include "runes.h"

namespace server {
namespace {

int64_t trophiesNeeded(const Content& content, int64_t grade) {  // trophies to leave this class; 0: it is the last
  return content.number(UserClassDataTemplate_::NeedNextTrophy, int(grade));
}

void updateClass(Request& request) {
  Account& account = request.account;
  const Content& content = request.world.content;
  int64_t& grade = account[Number::grade];
  const int64_t before = std::exchange(grade, classAt(content, account[Number::trophy]));
  if (grade == before) return;
  request.show(BT_::UpdateActLobby);  // each class has its own land
  request.react(ReactionType::userclassup,
                (grade > before ? "1#" : "-1#") + std::to_string(before) + "#" + std::to_string(grade));
  requestPowerUpdate(request);
  if (grade > before) count(request, Quest::ClessArrive);
  beginOffers(request);
}

}  // namespace

void addTrophies(Request& request, int64_t amount) {
  Account& account = request.account;
  int64_t& trophies = account[Number::trophy];
  trophies = std::max<int64_t>(trophies + amount, 0);
  for (const Number best : {Number::highTrophy, Number::missionWinCount})  // the highest of the season, and ever
    account[best] = std::max(account[best], trophies);
  if (amount > 0) count(request, Quest::trophy, amount);
  updateClass(request);
  updateTrophyRoad(request);
}

void updateTrophyRoad(Request& request) {
  Account& account = request.account;
  const Content& content = request.world.content;
  const std::string group = item(account[Text::SeasonData], 6);
  for (int row = 1; row <= content.rows(Table::trophyRewardTemplate); ++row) {
    if (content.cell(trophyReward_::group, row) != (group.empty() ? "0" : group)) continue;
    if (content.number(trophyReward_::Score, row) > account[Number::highTrophy]) break;
    for (Text track : {Text::trophyreward, Text::vipTrophyReward})
      if (const std::string state = item(account[track], size_t(row)); state.empty() || state == "0")  // empty: a new row
        setItem(account[track], size_t(row), "1");
  }
}

int64_t classAt(const Content& content, int64_t trophies) {
  int64_t grade = 1;
  while (trophiesNeeded(content, grade) > 0 && trophies >= trophiesNeeded(content, grade)) ++grade;
  return grade;
}

int64_t updatePower(Account& account, const Content& content) {
  const int64_t power = combatPower(account, content);
  setItem(account[Text::CombatPower], 0, std::to_string(power));
  account[Number::highCombatPower] = std::max(account[Number::highCombatPower], power);
  return power;
}

void requestPowerUpdate(Request& request) { request.react(ReactionType::combatPowerReturnServer, "0"); }

DeckPage deckPage(Account& account, int64_t page) { return DeckPage(&account.numbers.at(size_t(5 * page + 5)), 5); }

bool holdsKind(const Account& account, DeckPage page, std::string_view kind) {
  return std::ranges::any_of(page, [&](int64_t key) {
    const Row* die = account.dice.find(std::to_string(key));
    return die && (*die)[Dice::id] == kind;
  });
}

bool isDeck(const Content& content, std::string_view deck) {
  const auto exists = [&](Column column, std::string_view row) {
    return !content.cell(column, readInt(row).value_or(0)).empty();
  };
  constexpr int limit = 5;
  if (std::ranges::count(deck, '&') > limit) return false;
  return std::ranges::all_of(split(deck, '&'), [&](std::string_view die) {
    const std::string skin = item(die, 1, '*');
    return die.empty() || (exists(diceTemplate_::grade, item(die, 0, '*')) &&
                           (skin.empty() || skin == "0" || exists(SkinDiceTemplate_::SkinGrade, skin)));
  });
}

std::vector<Row> currentDeck(const Account& account) {
  std::vector<Row> deck;
  const size_t first = size_t(5 * account[Number::currentSelectDeckPage] + 5);
  for (size_t slot = first; slot < first + 5; ++slot)
    if (const Row* die = account.dice.find(std::to_string(account.numbers.at(slot)))) deck.push_back(*die);
  return deck;
}

void updateWornSkins(Account& account) {
  for (Row& skin : account.skins.rows) {
    const bool worn =
        std::ranges::any_of(account.dice.rows, [&](const Row& die) { return die[Dice::equipSkinId] == skin[Skins::ID]; });
    skin[Skins::EQUIP] = worn ? "1" : "0";
  }
}

int64_t criticalDamage(const Account& account) {
  int64_t critical = 100;
  for (const Row& die : account.dice.rows) critical += parseInt(die[Dice::criticalDamage]);
  return critical;
}

std::string initialCriticalDamage(const Content& content) {
  return std::to_string(content.number(criDmg_by_upgradeTemplate_::Increase_criDmg, 1));
}

int64_t skinPower(const Account& account, const Content& content) {
  int64_t power = 0;
  for (const Row& skin : account.skins.rows) {
    const int row = content.rowWith(
        {{SkinEnhanceTemplate_::Grade, content.number(SkinDiceTemplate_::SkinGrade, parseInt(skin[Skins::ID]))},
         {SkinEnhanceTemplate_::Level, parseInt(skin[Skins::SKIN_LEVEL])}});
    power += content.number(SkinEnhanceTemplate_::CombatPower, row);
  }
  return power;
}

int64_t deckPower(const std::vector<Row>& deck, const Content& content) {
  int64_t power = 0;
  for (const Row& die : deck) {
    const std::string_view grade = content.cell(diceTemplate_::grade, parseInt(die[Dice::id]));
    if (!grade.empty())
      power += parseInt(die[Dice::diceClass]) * content.number(Tunable::CombatPower_LevelUp, parseInt(grade));
  }
  return power;
}

int64_t combatPower(const Account& account, const Content& content) {
  int64_t power = deckPower(currentDeck(account), content);
  power += criticalDamage(account) * content.number(Tunable::CombatPower_Critical, 1);
  power += (account[Number::castleLv] + account[Number::greatHallLv]) * content.number(Tunable::CombatPower_CastleLevel, 1);
  power += account[Number::trophy] / 100 * content.number(Tunable::CombatPower_UserTrophy, 1);
  power += account[Number::grade] * content.number(Tunable::CombatPower_UserClass, 1);
  return power + runePower(account, content) + skinPower(account, content);
}

int64_t initialClass(const Content& content, const std::string& diceKind) {
  const std::string_view grade = content.cell(diceTemplate_::grade, parseInt(diceKind));
  return grade.empty() ? 1 : std::max<int64_t>(content.number(Tunable::DiceClassInitValue, parseInt(grade)), 1);
}

int rarityLevelBonus(const Content& content, const std::string& diceKind) {
  constexpr std::array ahead{0, 1, 2, 6, 11, 7};  // by rarity; measured by build/balance --accounts
  return ahead.at(size_t(content.number(diceTemplate_::grade, parseInt(diceKind)) - 1));
}

int strengthOf(const Content& content, const Row& die) {
  return parseInt(die[Dice::diceClass]) + rarityLevelBonus(content, die[Dice::id]);
}

int awakenedForm(const wire::Tables& tables, int diceKind) {
  const int row = int(tables.number(diceTemplate_::Awake, diceKind));
  return row > 0 ? int(tables.number(AwakeHeroTemplate_::TargetIndex, row)) : 0;
}

}  // namespace server
