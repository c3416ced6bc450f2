// balance [--battles=400] [--seed=1] [--processes=8]
// Lets the computer play against itself without a window. Prints how often an average deck wins with each kind of dice, and
// how the battles went. All decks are good: three dice that deal damage and two others. Their levels and runes are those of
// a player after nine weeks.
//   --week=1, --week=26  levels and runes after one week, or after half a year
//   --only=5,36          one side always has one of these kinds
//   --deck=1,14,5,19,36  one side always has this deck. With --against=..., the other side always has that one.
//                        --only=2,3 --deck=14,5,19,36: one of the first kinds, together with the others
//   --hoard, --hoard=7   that side keeps and powers up all dice of its first kind, or up to 7. The kind is too strong if it
//                        wins more than 50 % with random helpers, or more than 75 % with --deck
//   --strongest          searches for the strongest decks
//   --awakened           both sides have the same deck, but one has a legendary die, and the other its awakened form
//   --newcomer           auto-play with the first dice, against a new player's first opponents
//   --accounts=DIR       plays the accounts that build/economy has stored in DIR, week by week. The server finds their
//                        opponents, and receives the results. They play their own deck (--deck=own), or:
//                        --deck=15,10      these kinds, with helpers that were never upgraded
//                        --deck=highest    their five dice with the highest levels
//                        --deck=legendary  their newest legendary dice
//                        --deck=dealers    their own deck, but its helpers were never upgraded
//                        Several --deck options are played one after the other, months apart
#include <iostream>
#include <numeric>

#include "accounts.h"
#include "engine/format.h"
#include "strongest.h"
#include "tools/arguments.h"

using namespace GameDataManager;

namespace {

// Results

void printBattles(std::vector<Outcome> all) {
  if (all.empty()) throw std::runtime_error("no battle came to an end");
  const auto spread = [&](int Outcome::* value) {
    std::ranges::sort(all, {}, value);
    const auto at = [&](size_t percent) { return std::to_string(all[(all.size() - 1) * percent / 100].*value); };
    return at(10) + " / " + at(50) + " / " + at(90);
  };
  const auto share = [&](int winner) { return 100 * std::ranges::count(all, winner, &Outcome::winner) / std::ssize(all); };
  std::cout << all.size() << " battles; 10th, 50th and 90th percentile: " << spread(&Outcome::seconds) << " seconds, "
            << spread(&Outcome::waves) << " waves, best die of " << spread(&Outcome::stars) << " stars\nthe player won "
            << share(0) << " %, nobody " << share(-1) << " %\n";
}

struct Record {
  int duels = 0;
  float damage = 0;  // its share of its side's damage
};

void printKinds(const Options& options, const std::vector<Outcome>& all) {
  std::map<int, Record> records;
  std::vector<Duel> duels;
  for (const Outcome& outcome : all) {
    duels.push_back(duelOf(options, outcome));
    for (size_t side = 0; side < 2; ++side) {
      const auto& damage = outcome.damage[side];
      const float sum = std::max(std::accumulate(damage.begin(), damage.end(), 0.0f), 1.0f);
      for (size_t slot = 0; slot < 5; ++slot) {
        Record& record = records[duels.back().decks[side][slot]];
        ++record.duels;
        record.damage += damage[slot] / sum;
      }
    }
  }
  std::cout << "kind|wins with average others, %|±|duels|damage of its deck, %|name\n-|-|-|-|-|-\n";
  for (const auto& [kind, strength] : strengthsIn(duels)) {
    const auto& [count, damage] = records[kind];
    std::cout << formatText("{0}|{1:F0}|{2:F0}|{3}|{4:F0}|{5}\n", kind, 100 * chanceToWin(strength.value),
                            50 * strength.deviation, count, 100 * damage / float(count), cell(diceTemplate_::name, kind));
  }
}

// Prints how often the decks from the options won, by their first die.
void printDecks(const Options& options, const std::vector<Outcome>& all) {
  std::map<int, std::vector<bool>> duels;
  for (const Outcome& outcome : all)
    duels[duelOf(options, outcome).decks[size_t(outcome.match % 2)][0]].push_back(deckWon(outcome));
  std::cout << "first die|won, %|±|duels|name\n-|-|-|-|-\n";
  for (const auto& [kind, won] : duels) {
    const double share = double(std::ranges::count(won, true)) / double(won.size());
    std::cout << formatText("{0}|{1:F0}|{2:F0}|{3}|{4}\n", kind, 100 * share, 100 * marginOfError(share, int(won.size())),
                            won.size(), cell(diceTemplate_::name, kind));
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
    else if (name == "--week") options.week = parseInt(value);
    else if (name == "--hoard") options.kept = value.empty() ? board::tiles : parseInt(value);
    else if (name == "--seed") options.seed = parseInt(value);
    else if (name == "--strongest") options.strongest = true;
    else if (name == "--accounts") options.accounts = value;
    else if (name == "--deck") options.decks.emplace_back(value);
    else if (name == "--against") options.against = numbersIn(value);
    else if (name == "--only") options.kinds = numbersIn(value);
    else throw std::runtime_error("there is no option " + std::string(name));
  }
  if (!options.accounts.empty() && options.decks.empty()) options.decks = {"own"};
  if (options.accounts.empty() && !options.decks.empty()) options.deck = numbersIn(options.decks[0]);
  return options;
}

}  // namespace

int main(int count, char** words) try {
  Options options = read({words + 1, words + count});
  LocalBattles field;
  if (!options.accounts.empty()) {
    const SavedPlayers players(options);
    const auto all = playAll(options.processes, int(players.size()),
                             [&](int player, const Done& done) { players.play(field, player, done); });
    printBattles(all);
    printSavedPlayers(all);
    return 0;
  }
  if (options.strongest) return searchStrongest(field, options), 0;
  if (options.kinds.empty() && options.awakened)
    options.kinds = kindsWhere([](int kind) { return number(diceTemplate_::Awake, kind) > 0; });
  if (options.kinds.empty() && options.kept > 0 && options.deck.empty())
    options.kinds = kindsWhere([](int kind) { return !isAwakened(kind); });
  const int first = options.seed * 1'000'000;
  const auto all = playAll(options.processes, options.battles,
                           [&](int job, const Done& done) { done(play(field, options, first + job)); });
  printBattles(all);
  if (!options.kinds.empty() || !options.deck.empty()) printDecks(options, all);
  else if (!options.newcomer) printKinds(options, all);
} catch (const std::exception& error) {
  std::cerr << "balance: " << error.what() << '\n';
  return 1;
}
