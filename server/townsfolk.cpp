#include "townsfolk.h"

#include "engine/date.h"
#include "engine/format.h"
#include "new_account.h"
#include "standing.h"
#include "wire/fight.h"

namespace server {
namespace {

constexpr std::array<const char*, townsfolkCount> names{
    "Wickham", "촛불지기", "Akari",   "Tinder", "Marigold", "달무리",  "Hotaru",   "OldBrass", "Quill",
    "잔별",    "Kohaku",   "Fennel",  "Puddle", "솔방울",   "Shizuku", "Bramble",  "Thistle",  "나루터",
    "Yukino",  "Copper",   "Saffron", "등대섬", "Tsumugi",  "Barley",  "Pepper",   "새벽길",   "Kodama",
    "Clover",  "Nutmeg",   "조약돌",  "Hibari", "Hazel",    "Acorn",   "아랫마을", "Minamo",   "Button"};

// Gives a computer player dice: the higher the level, the more. The first five are the deck, and differ between neighbours.
void giveDice(Account& account, const Content& content, int number, int level) {
  std::vector<int> kinds;
  for (int kind = 1; kind <= content.rows(Table::DiceTemplate); ++kind)
    if (content.cell(diceTemplate_::use, kind) == "1") kinds.push_back(kind);
  std::vector<Row>& dice = account.dice.rows;
  if (kinds.size() < dice.size()) return;
  dice.resize(std::min(kinds.size(), dice.size() + size_t(level) * 3 / 2), dice.front());
  for (size_t i = 0; i < dice.size(); ++i) {
    const auto place = kinds.begin() + int(size_t(number * 7) + i * 11) % int(kinds.size());
    Row& die = dice[i];
    die[Dice::id] = std::to_string(*place);
    die[Dice::index] = std::to_string(i + 1);
    die[Dice::diceClass] = std::to_string(std::max<int64_t>(initialClass(content, die[Dice::id]), level));
    die[Dice::criticalDamage] = std::to_string(level * 3 / 2);
    kinds.erase(place);
  }
}

// Returns a computer player's trophies. The strongest have as many as a player who plays for hours on each day of a season.
// Many have only a few, so that beginners find them nearby in rankings.
int64_t trophiesOf(int number) {
  const int64_t strength = townsfolkCount - number;
  return 60 + 11 * strength * strength * strength / townsfolkCount + number * 3 % 17;
}

Account create(World& world, int number) {
  Account account = newAccount(townsperson(number), world.content, world.now());
  const int64_t strength = townsfolkCount - number;
  using enum wire::ST_characterdata_int;
  account[trophy] = account[highTrophy] = trophiesOf(number);
  account[grade] = classAt(world.content, account[trophy]);
  account[wincount] = account[duelsWon] = strength * 23 + number % 5;
  account[losecount] = strength * 17;
  account[highWave] = 8 + strength * 3 / 2;
  account[money] = strength * strength * 300;
  account[crystal] = strength * 130;
  account[vip] = strength / 6;
  account[castleLv] = account[greatHallLv] = 1 + strength * 4 / 3;
  account[Text::nickname] = names[size_t(number)];
  giveDice(account, world.content, number, 1 + int(strength) / 2);
  account[Text::CombatPower] = std::to_string(combatPower(account, world.content));
  return account;
}

}  // namespace

std::string townsperson(int number) { return "ai" + std::to_string(100 + number); }
bool isTownsfolk(std::string_view player) { return player.starts_with("ai"); }

std::string similarTownsperson(World& world, int64_t trophies) {
  constexpr int alike = 12;
  int first = 0;  // the twelve are in a row
  while (first + alike < townsfolkCount && trophiesOf(first) - trophies > trophies - trophiesOf(first + alike)) ++first;
  return townsperson(first + world.randomBelow(alike));
}

int64_t lastOnline(std::string_view person, int64_t now) {
  constexpr int64_t round = 9, stay = 3;  // hours
  const int64_t hours = (now / hourMs + parseLong(person.substr(2)) * 5) % round;
  return hours < stay ? now : now - now % hourMs - (hours - stay) * hourMs;
}

int stateOf(std::string_view person, int64_t now) {
  constexpr int away = -1;
  if (lastOnline(person, now) < now) return away;
  return (now / (6 * minuteMs) + parseLong(person.substr(2))) % 2 == 0 ? wire::duel : wire::coop;
}

void createTownsfolk(World& world) {
  constexpr const char* settled = "settled";
  if (!world.accounts.note(settled).empty()) return;
  for (int number = 0; number < townsfolkCount; ++number) world.accounts.save(create(world, number));
  world.accounts.setNote(settled, "yes");
}

}  // namespace server
