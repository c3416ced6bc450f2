// balance [--battles=400] [--grade=1 | --kinds=1,2,3] [--only=2] [--level=7] [--processes=6]
// Lets the computer fight itself without a picture, and prints how often each kind of dice wins and how battles go. Two
// kinds meet at a time: their sides have the same deck but for that one die.
//   --only       of these kinds, the battles of some
//   --awakened   each kind meets its awakened form instead of its peers
//   --newcomer   the first dice, played as auto-play does, meet a new player's first opponents
//   --accounts=DIR [--deck=highest|legendary]   the accounts that build/economy has kept there, with the deck that they have
//                or their five highest or newest legendary dice, meet whom the server finds for them
#include <iostream>

#include "accounts.h"
#include "engine/format.h"
#include "tools/arguments.h"

using namespace GameDataManager;

namespace {

struct Options {
  int battles = 400, grade = 1, level = 0, processes = 6;
  std::vector<int> kinds, only;
  bool awakened = false, newcomer = false;
  std::filesystem::path accounts;
  Decks decks = Decks::own;
};

struct Match {
  std::array<Fighter, 2> sides;  // me first
};

int gradeOf(int kind) { return number(diceTemplate_::grade, kind); }
int firstClass(int grade) { return number(systemDataTemplateID_::DiceClassInitValue, grade); }

std::vector<int> kindsWhere(auto test) {
  std::vector<int> found;
  for (int kind = 1; kind < rows(Table::DiceTemplate); ++kind)
    if (cell(diceTemplate_::use, kind) == "1" && test(kind)) found.push_back(kind);
  return found;
}

// Who meets whom

std::vector<std::pair<int, int>> pairsOf(const Options& options) {
  std::vector<std::pair<int, int>> pairs;
  for (const int kind : options.kinds) {
    if (options.awakened) pairs.push_back({kind, kind == 77 ? 78 : kind + 22});
    else
      for (const int other : options.kinds)
        if (kind < other && (options.only.empty() || std::ranges::count(options.only, kind) > 0 ||
                             std::ranges::count(options.only, other) > 0))
          pairs.push_back({kind, other});
  }
  return pairs;
}

// Further dice, as often as the game deals each kind.
void fillDeck(std::vector<int>& deck, int highestGrade, Random& random) {
  while (deck.size() < 6) {
    const auto left = kindsWhere([&](int kind) { return gradeOf(kind) <= highestGrade && !std::ranges::count(deck, kind); });
    int sum = 0;
    for (const int kind : left) sum += number(diceTemplate_::rate, kind);
    int drawn = random.range(0, sum);
    deck.push_back(*std::ranges::find_if(left, [&](int kind) { return (drawn -= number(diceTemplate_::rate, kind)) < 0; }));
  }
}

Match matchOf(const Options& options, int index) {
  Random random{uint64_t(index / 2)};
  Match match;
  if (options.newcomer) {
    std::vector<int> deck{0};
    fillDeck(deck, 1, random);  // opponents have no rarer dice than the player
    std::copy(deck.begin() + 1, deck.end(), match.sides[1].dice.begin());
    return match;
  }
  const auto pairs = pairsOf(options);
  const auto [first, second] = pairs[size_t(index / 2) % pairs.size()];
  const int grade = std::min({gradeOf(first), gradeOf(second), 4});
  std::vector<int> deck{first, second};
  fillDeck(deck, grade, random);
  const int castle = random.range(0, 2);
  for (size_t side = 0; side < 2; ++side) {
    Fighter& fighter = match.sides[side];
    std::copy(deck.begin() + 1, deck.end(), fighter.dice.begin());
    fighter.dice[0] = side == size_t(index % 2) ? first : second;  // each pair meets twice, with its sides changed
    const int level = options.level ? options.level : firstClass(std::max(gradeOf(first), gradeOf(second)));
    fighter.classes.fill(level);
    fighter.critical = 100 + 55 * level;  // of a collection whose deck has come so far
    fighter.castle = castle;
  }
  return match;
}

Outcome play(LocalBattles& field, const Options& options, int index) {
  const Match match = matchOf(options, index);
  field.me = match.sides[0], field.you = match.sides[1];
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
      Record& record = records[match.sides[side].dice[0]];
      ++record.battles;
      record.won += outcome.winner == int(side);
      float sum = 1;
      for (const float one : damage) sum += one;
      record.damage += damage[0] / sum;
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
    else if (name == "--grade") options.grade = parseInt(value);
    else if (name == "--level") options.level = parseInt(value);
    else if (name == "--processes") options.processes = parseInt(value);
    else if (name == "--awakened") options.awakened = true;
    else if (name == "--newcomer") options.newcomer = true;
    else if (name == "--accounts") options.accounts = value;
    else if (name == "--deck") options.decks = value == "highest" ? Decks::highest : Decks::legendary;
    else if (name == "--kinds") options.kinds = numbersIn(value);
    else if (name == "--only") options.only = numbersIn(value);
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
  if (options.kinds.empty())
    options.kinds =
        kindsWhere([&](int kind) { return options.awakened ? gradeOf(kind) == 4 : gradeOf(kind) == options.grade; });
  const auto all =
      playAll(options.processes, options.battles, [&](int index, const Done& done) { done(play(field, options, index)); });
  printBattles(all);
  if (!options.newcomer) printKinds(options, all);
} catch (const std::exception& error) {
  std::cerr << "balance: " << error.what() << '\n';
  return 1;
}
