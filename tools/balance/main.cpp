// balance [--battles=400] [--only=5,36] [--processes=4]
// Lets the computer fight itself without a picture, and prints how often decks with each kind of dice win, and how battles
// go. All decks are good ones, three dice that deal damage and two others, at the levels of nine weeks.
//   --late               at those of half a year
//   --only=5,36          one side always has one of these kinds
//   --deck=1,14,5,19,36  one side always has this deck
//   --awakened           both sides have the same deck, but for a legendary die and its awakened form
//   --newcomer           the first dice, played as auto-play does, meet a new player's first opponents
//   --accounts=DIR [--deck=highest|legendary]   the accounts that build/economy has kept there, with the deck that they have
//                        or their five highest or newest legendary dice, meet whom the server finds for them
#include <iostream>
#include <numeric>

#include "accounts.h"
#include "engine/format.h"
#include "tools/arguments.h"

using namespace GameDataManager;

namespace {

struct Options {
  int battles = 400, processes = 4;
  std::vector<int> kinds, deck;
  bool awakened = false, newcomer = false, late = false;
  std::filesystem::path accounts;
  Decks decks = Decks::own;
};

using Match = std::array<Fighter, 2>;  // me first

int gradeOf(int kind) { return number(diceTemplate_::grade, kind); }
bool isAwakened(int kind) { return gradeOf(kind) == 5; }
bool dealsDamage(int kind) {
  constexpr int mainDealer = 3;
  return number(diceTemplate_::AiType, kind) == mainDealer;
}

std::vector<int> kindsWhere(auto test) {
  std::vector<int> found;
  for (int kind = 1; kind < rows(Table::DiceTemplate); ++kind)
    if (cell(diceTemplate_::use, kind) == "1" && test(kind)) found.push_back(kind);
  return found;
}

int awakenedForm(int kind) {
  int row = 1;
  while (number(AwakeHeroTemplate_::OriginIndex, row) != kind) ++row;
  return number(AwakeHeroTemplate_::TargetIndex, row);
}

// Who meets whom

// One more die that the deck doesn't have yet.
void add(std::vector<int>& deck, Random& random, auto test) {
  const auto left = kindsWhere([&](int kind) { return test(kind) && !std::ranges::count(deck, kind); });
  deck.push_back(left[size_t(random.range(0, int(left.size())))]);
}

void fill(std::vector<int>& deck, Random& random) {
  for (const auto& [dealing, most] : {std::pair{true, 3}, {false, 2}})
    while (deck.size() < 5 && std::ranges::count(deck, dealing, dealsDamage) < most)
      add(deck, random, [=](int kind) { return !isAwakened(kind) && dealsDamage(kind) == dealing; });
}

// At the levels that half an hour a day brings in nine weeks, or an hour and a half in half a year.
Fighter grown(const std::vector<int>& deck, int castle, bool late) {
  using Levels = std::array<int, 6>;  // by rarity
  const Levels levels = late ? Levels{20, 20, 19, 13, 13, 13} : Levels{15, 14, 13, 10, 10, 10};
  Fighter fighter{.castle = castle, .critical = 800};
  std::ranges::copy(deck, fighter.dice.begin());
  std::ranges::transform(deck, fighter.classes.begin(), [&](int kind) { return levels.at(size_t(gradeOf(kind) - 1)); });
  return fighter;
}

// Each pair of decks meets twice, with its sides changed.
Match matchOf(const Options& options, int index) {
  const auto pair = size_t(index / 2);
  Random random{pair};
  std::vector<int> first = options.deck, second;
  if (options.newcomer) {
    while (second.size() < 5) add(second, random, [](int kind) { return gradeOf(kind) == 1; });
    Match match;
    std::ranges::copy(second, match[1].dice.begin());
    return match;
  }
  if (!options.kinds.empty()) first = {options.kinds[pair % options.kinds.size()]};
  fill(first, random);
  if (options.awakened) (second = first)[0] = awakenedForm(first[0]);
  else fill(second, random);
  const int castle = random.range(0, 2);
  Match match{grown(first, castle, options.late), grown(second, castle, options.late)};
  if (index % 2) std::swap(match[0], match[1]);
  return match;
}

Outcome play(LocalBattles& field, const Options& options, int index) {
  const Match match = matchOf(options, index);
  field.me = match[0], field.you = match[1];
  makeAccount(field.me);
  if (options.newcomer) playerinfo::Data_int[playerinfo::ST_characterdata_int::PvPCount] = 0;
  return fight(field, index, [&](Battle_single& battle) {
    if (options.newcomer) {
      GameManager::bUserAIMode = false;
      battle.isAuto = true;
    } else {  // as clever and quick as the other
      battle.my_player_you->iAI_Level = 2;
      battle.my_player_you->fAI_DelayTick = 1;
      battle.my_player_you->fAI_PaneltyTotalDamage = 0;
    }
  });
}

// What came of it

void printBattles(std::vector<Outcome> all) {
  if (all.empty()) throw std::runtime_error("no battle came to an end");
  const auto spread = [&](int Outcome::* value) {
    std::ranges::sort(all, {}, value);
    const auto at = [&](size_t percent) { return std::to_string(all[(all.size() - 1) * percent / 100].*value); };
    return at(10) + " / " + at(50) + " / " + at(90);
  };
  const auto share = [&](int winner) { return 100 * std::ranges::count(all, winner, &Outcome::winner) / std::ssize(all); };
  std::cout << all.size() << " battles; first, middle and last tenth: " << spread(&Outcome::seconds) << " seconds, "
            << spread(&Outcome::waves) << " waves, best die of " << spread(&Outcome::stars) << " stars\nthe player won "
            << share(0) << " %, nobody " << share(-1) << " %\n";
}

struct Record {
  int battles = 0, won = 0;
  float damage = 0;  // its part of its side's
};

void printKinds(const Options& options, const std::vector<Outcome>& all) {
  std::map<int, Record> records;
  for (const Outcome& outcome : all) {
    const Match match = matchOf(options, outcome.match);
    for (size_t side = 0; side < 2; ++side) {
      const auto& damage = outcome.damage[side];
      const float sum = std::max(std::accumulate(damage.begin(), damage.end(), 0.0f), 1.0f);
      for (size_t slot = 0; slot < (options.awakened ? 1 : 5); ++slot) {
        Record& record = records[match[side].dice[slot]];
        ++record.battles;
        record.won += outcome.winner == int(side);
        record.damage += damage[slot] / sum;
      }
    }
  }
  std::cout << "kind  won  battles  damage of its deck\n";
  for (const auto& [kind, record] : records) {
    const auto percent = [&](float value) { return int(100 * value / float(record.battles) + 0.5f); };
    std::cout << std::setw(4) << kind << std::setw(5) << percent(float(record.won)) << " %" << std::setw(8) << record.battles
              << std::setw(6) << percent(record.damage) << " %  " << cell(diceTemplate_::name, kind) << '\n';
  }
}

std::vector<int> numbersIn(std::string_view list) {
  std::vector<int> numbers;
  for (const auto number : split(list, ',')) numbers.push_back(parseInt(number));
  return numbers;
}

Options read(std::span<char*> words) {
  Options options;
  for (const auto& [name, value] : argumentsIn(words)) {
    if (name == "--battles") options.battles = parseInt(value);
    else if (name == "--processes") options.processes = parseInt(value);
    else if (name == "--awakened") options.awakened = true;
    else if (name == "--newcomer") options.newcomer = true;
    else if (name == "--late") options.late = true;
    else if (name == "--accounts") options.accounts = value;
    else if (name == "--deck" && value == "highest") options.decks = Decks::highest;
    else if (name == "--deck" && value == "legendary") options.decks = Decks::legendary;
    else if (name == "--deck") options.deck = numbersIn(value);
    else if (name == "--only") options.kinds = numbersIn(value);
    else throw std::runtime_error("what is " + std::string(name) + "?");
  }
  return options;
}

}  // namespace

int main(int count, char** words) try {
  Options options = read({words + 1, words + count});
  LocalBattles field;
  if (!options.accounts.empty()) {
    Lives lives(options.accounts, options.decks);
    const auto all = playAll(options.processes, int(lives.size()), [&](int life, const Done& done) {
      lives.play(field, life, options.battles / int(lives.size()), done);
    });
    printBattles(all);
    printClasses(all);
    return 0;
  }
  if (options.awakened && options.kinds.empty()) options.kinds = kindsWhere([](int kind) { return gradeOf(kind) == 4; });
  const auto all =
      playAll(options.processes, options.battles, [&](int index, const Done& done) { done(play(field, options, index)); });
  printBattles(all);
  if (!options.deck.empty()) {
    const auto won = std::ranges::count_if(all, [](const Outcome& outcome) { return outcome.winner == outcome.match % 2; });
    std::cout << "the deck won " << 100 * won / std::ssize(all) << " %\n";
  } else if (!options.newcomer) printKinds(options, all);
} catch (const std::exception& error) {
  std::cerr << "balance: " << error.what() << '\n';
  return 1;
}
