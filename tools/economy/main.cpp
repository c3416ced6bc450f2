// economy [--weeks=9] [--players=3] [--accounts=DIR]
// Simulates players of 10, 30 and 90 minutes a day, and one of 30 minutes who pays. The real server's code answers them, but
// time passes faster. Prints their income and progress for each week. Milestones are rewards that come only once: on the
// trophy road, for combat power, in the hall of fame and the hunt, and for a hidden hero or a die's awakened form.
//   --accounts=DIR   stores each account after every week, for build/balance
#include <sys/wait.h>
#include <unistd.h>

#include <iostream>
#include <regex>

#include "engine/files.h"
#include "player.h"
#include "tools/arguments.h"

using namespace server;

namespace {

struct Plan {
  const char* name;
  std::vector<int> visits;  // a day's visits in minutes, two hours apart
  bool pays = false;
};
// The names of players are made from the first character of a plan's name, with a p if it pays:
// 1.0, 3.0, 9.0 and 3p.0. Two plans alike in both would share the names of their stored accounts.
const std::array<Plan, 4> plans{{{"10 minutes", {10}},
                                 {"30 minutes", {10, 10, 10}},
                                 {"90 minutes", {20, 20, 25, 25}},
                                 {"30 minutes and pays", {10, 10, 10}, true}}};

struct Options {
  int weeks = 9, players = 3;
  std::filesystem::path accounts;
};

// Sums over all players of a plan. The average player is printed.
struct Line {
  // week adds up what happened within the week, the other fields how the players stood at its end.
  // printWeeks takes them apart by position, so their order has to match there.
  Week week;
  double grade = 0, level = 0, strength = 0, waiting = 0, power = 0, skin = 0, hero = 0;
  std::map<Number, double> stocks;
};
// The order is that of the columns, in the header as well as in the rows.
constexpr std::array<std::pair<Number, const char*>, 9> stocksShown{{{Number::money, "gold left"},
                                                                     {Number::crystal, "diamonds left"},
                                                                     {Number::composeStone, "stones left"},
                                                                     {Number::PenaltyMaterial, "bricks left"},
                                                                     {Number::awakenMeterial, "awakening stones left"},
                                                                     {Number::CoopMark, "co-op marks left"},
                                                                     {Number::castleLv, "castle"},
                                                                     {Number::greatHallLv, "great hall"},
                                                                     {Number::curguidequestindex, "guide quest"}}};

// Has to run before the player's week is cleared. The counters come from that week, the levels and
// stocks from the account as it stands.
void add(Line& line, const Player& player) {
  const Week& week = player.week;
  for (const auto& [source, purse] : week.earned) line.week.earned[source] += purse;
  // Pointers to members: a counter of Week only gets into the sums if it is listed here.
  for (const auto count : {&Week::visits, &Week::visitsWithUpgrade, &Week::upgrades, &Week::upgradesInDeck, &Week::cardBoxes,
                           &Week::duels, &Week::wins, &Week::winsWithBox, &Week::milestones})
    line.week.*count += week.*count;
  line.grade += double(player.account()[Number::grade]);
  line.level += player.deckLevel();
  line.strength += player.deckStrength();
  line.power += double(player.account()[Number::highCombatPower]);
  int skin = 0, hero = 0;  // the highest levels
  for (const Row& one : player.account().skins.rows) skin = std::max(skin, parseInt(one[Skins::SKIN_LEVEL]));
  for (const Row& die : player.account().dice.rows)
    if (parseInt(die[Dice::hiddenConditionIndex]) > 0) hero = std::max(hero, parseInt(die[Dice::diceClass]));
  line.skin += skin;
  line.hero += hero;
  line.waiting += player.diceWaitingForGold();
  for (const auto& [number, name] : stocksShown) line.stocks[number] += double(player.account()[number]);
}

// The shops stay out of the income. printSources leaves them out of both the shares and the total,
// so that the shares add up to 100 %.
Purse incomeOf(const Week& week) {
  Purse sum;
  for (const auto& [source, purse] : week.earned)
    if (source != shops) sum += purse;
  return sum;
}

void printWeeks(const std::vector<Line>& lines, double players) {
  std::string header =
      "week|class|deck|with rarity|won %|upgrades in it|visits with an upgrade, %|gold, "
      "thousands|diamonds|keys|boxes|dice that wait for gold|milestones|combat power|best skin|best hidden hero";
  for (const auto& [number, name] : stocksShown) header += std::string("|") + name;
  // Each cell becomes "-", which gives the line that a Markdown table needs under its header:
  // "week|class|deck" turns into "-|-|-".
  std::cout << header << "\n-" << std::regex_replace(header, std::regex("[^|]+"), "-").substr(1) << '\n';
  for (size_t i = 0; i < lines.size(); ++i) {
    const auto& [week, grade, level, strength, waiting, power, skin, hero, stocks] = lines[i];
    const Purse income = incomeOf(week);
    // A percentage divides one sum by another and needs no number of players; the other sums are
    // divided by it.
    std::cout << formatText("{0}|{1:F1}|{2:F1}|{3:F1}|{4:F0}|{5:F0}|{6:F0}", i + 1, grade / players, level / players,
                            strength / players, 100.0 * week.wins / week.duels, week.upgradesInDeck / players,
                            100.0 * week.visitsWithUpgrade / week.visits)
              << formatText("|{0:F0}|{1:F0}|{2:F0}|{3:F0}|{4:F0}", double(income.gold) / players / 1000,
                            double(income.dia) / players, double(income.keys) / players, week.cardBoxes / players,
                            waiting / players)
              << formatText("|{0:F1}|{1:F0}|{2:F1}|{3:F1}", week.milestones / players, power / players, skin / players,
                            hero / players);
    for (const auto& [number, name] : stocksShown) std::cout << formatText("|{0:F0}", stocks.at(number) / players);
    std::cout << '\n';
  }
}

void printSources(const std::vector<Line>& lines) {
  Week all;
  for (const Line& line : lines) {
    for (const auto& [source, purse] : line.week.earned) all.earned[source] += purse;
    all.wins += line.week.wins, all.winsWithBox += line.week.winsWithBox;
  }
  std::cout << "of all income, by worth:";
  for (const auto& [source, purse] : all.earned)
    if (source != shops)
      std::cout << formatText(" {0} {1:F0} %;", source, 100 * double(purse.inGold()) / double(incomeOf(all).inGold()));
  std::cout << formatText("\nwon duels that open a box: {0:F0} %\n", 100.0 * all.winsWithBox / all.wins);
}

// Lets the players live one after another in one world and adds them up in one line per week. Each
// begins at the same start, as now is set back; visits move it on.
void simulate(const Plan& plan, const Options& options, const std::filesystem::path& folder) {
  const int64_t start = parseDate("2026-01-05 08:00");
  int64_t now = start;
  const auto clock = [&] { return now; };
  std::filesystem::create_directories(folder);
  World world{Content(files::shippedFolder() / "data"), Accounts(folder / "accounts.db"), clock, clock, "127.0.0.1", true};
  std::vector<Line> lines(size_t(options.weeks));
  std::string firsts;
  int64_t paidWon = 0, idleWeeks = 0;
  constexpr int established = 9 * 7;  // days after which a player counts as established
  int improvements = 0, longestWait = 0;
  for (int i = 0; i < options.players; ++i) {
    now = start;
    Player player(world, now, formatText("{0}.{1}", plan.name[0] + std::string(plan.pays ? "p" : ""), i), plan.pays);
    double strongest = 0;
    int wait = 0;  // days since the deck last got better
    for (int day = 0; day < 7 * options.weeks; ++day) {
      now = start + day * dayMs;
      for (const int minutes : plan.visits) {
        player.visit(minutes);
        now += 2 * hourMs;
      }
      // Compared with the best so far and not with yesterday, so a deck that got weaker and
      // recovers isn't an improvement.
      const bool isBetter = player.deckStrength() > strongest;
      strongest = std::max(strongest, player.deckStrength());
      wait = isBetter ? 0 : wait + 1;
      // The longest wait counts from the first day on, improvements only once the player is
      // established.
      longestWait = std::max(longestWait, wait);
      improvements += isBetter && day >= established;
      // What follows is for the last day of a week: day 6, 13, 20 and so on.
      if (day % 7 < 6) continue;
      add(lines[size_t(day / 7)], player);
      idleWeeks += player.week.milestones == 0;
      player.week = {};
      if (options.accounts.empty()) continue;
      Account kept = player.account();
      // Id and nickname get the week, so that each week's account is kept: 3p.0 becomes 3p.0.2
      // after the second week. kept is a copy, and the player goes on under the old id.
      kept[Text::nickname] = kept.id += formatText(".{0}", day / 7 + 1);
      kept.notes.erase("key");  // the first player to sign in gets access
      Accounts(options.accounts / "accounts.db").save(kept);
    }
    // Counts from day 1 and gives 0 for what never came: 36 hours after the start is day 2.
    const auto dayOf = [&](const std::optional<int64_t>& date) { return date ? (*date - start) / dayMs + 1 : 0; };
    firsts += formatText(" {0}/{1}", dayOf(player.firstLegend), dayOf(player.firstHiddenHero));
    paidWon += player.paidWon;
  }
  std::cout << '\n' << plan.name << " a day\n";
  printWeeks(lines, options.players);
  printSources(lines);
  std::cout << "weeks without a milestone: " << idleWeeks << "; first legendary die / hidden hero on day" << firsts << '\n';
  // Only the days after the 63rd count, for all players together: 3 players and 12 weeks give 3 *
  // (84 - 63) = 63 days. With the default of 9 weeks none are left, and the line is dropped.
  if (const int days = options.players * (7 * options.weeks - established); days > 0)
    std::cout << formatText("from the third month on, the deck gets better every {0:F0} days; longest wait: {1} days\n",
                            double(days) / improvements, longestWait);
  if (plan.pays) std::cout << "paid " << paidWon / options.players << " won\n";
}

Options read(std::span<char*> words) {
  Options options;
  for (const auto& [name, value] : argumentsIn(words)) {
    if (name == "--weeks") options.weeks = parseInt(value);
    else if (name == "--players") options.players = parseInt(value);
    else if (name == "--accounts") std::filesystem::create_directories(options.accounts = value);
    else throw std::runtime_error("there is no option " + std::string(name));
  }
  return options;
}

}  // namespace

int main(int count, char** words) try {
  const Options options = read({words + 1, words + count});
  const auto folder = std::filesystem::temp_directory_path() / formatText("economy-{0}", getpid());
  // Each plan gets a process of its own, so they run at the same time. A child doesn't go on with
  // this loop, as it ends in _exit or in the handler below.
  for (const Plan& plan : plans)
    if (fork() == 0) {
      std::ostringstream text;
      std::streambuf* const out = std::cout.rdbuf(text.rdbuf());  // so that processes don't mix their output
      simulate(plan, options, folder / plan.name);
      // cout needs its own buffer back first, or the output would go into text again.
      std::cout.rdbuf(out);
      std::cout << text.str() << std::flush;
      // Skips the clean-up of what was copied from the parent. It doesn't flush cout either, which
      // is why that happens above.
      _exit(0);
    }
  int status = 0;
  // wait returns once for each child and fails when none is left. An exit code or a signal makes
  // the status other than 0, so one failed plan fails the whole run.
  bool failed = false;
  while (wait(&status) > 0) failed |= status != 0;
  // Only now, as the children work in this folder.
  std::filesystem::remove_all(folder);
  return failed;
} catch (const std::exception& error) {
  std::cerr << "economy: " << error.what() << '\n';
  return 1;
}
