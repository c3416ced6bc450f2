#include "accounts.h"

#include <unistd.h>

#include <iostream>

#include "engine/date.h"
#include "net/central_manager.h"
#include "server/fights.h"
#include "server/goods.h"
#include "server/rankings.h"
#include "server/standing.h"
#include "tools/dealers.h"
#include "tools/visitor.h"

using server::Account, server::Dice, server::Number, server::Row, server::Text;

namespace {

constexpr int matchesPerPlayer = 10'000;  // how many match numbers are reserved for each player

int levelOf(const Row& die) { return parseInt(die[Dice::diceClass]); }
int rarityOf(const Row& die) { return gradeOf(parseInt(die[Dice::id])); }

// Resets the dice that don't deal damage, as if the player had never upgraded them.
void resetHelpers(Account& account, const server::Content& content) {
  for (Row& die : account.dice.rows)
    if (!dealsDamage(content, parseInt(die[Dice::id])))
      die[Dice::diceClass] = std::to_string(initialClass(content, die[Dice::id]));
}

// Sorts the dice: those with the highest levels first, or the newest legendary ones.
std::vector<Row> bestDice(const Account& account, bool legendary) {
  std::vector<Row> dice = account.dice.rows;
  std::erase_if(dice, [](const Row& die) { return isRented(die) || rarityOf(die) == 6; });
  std::ranges::stable_sort(dice, std::greater(), [&](const Row& die) {
    return legendary && rarityOf(die) == 4 ? 100 - levelOf(die) : levelOf(die);
  });
  return dice;
}

// Dice of the listed kinds, each at the account's highest level for its rarity. Basic dice at level 1 fill the rest of the
// deck.
std::vector<Row> listedDice(Account& account, std::string_view list) {
  std::map<int, int> highest;
  for (const Row& die : account.dice.rows)
    if (!isRented(die)) highest[rarityOf(die)] = std::max(highest[rarityOf(die)], levelOf(die));
  std::vector<Row> dice;
  const auto add = [&](int kind, int level) {
    const std::string id = std::to_string(kind);
    dice.push_back(account.dice.add({id, std::to_string(1000 + kind), std::to_string(level)}));
  };
  for (const auto kind : split(list, ',')) add(parseInt(kind), highest[gradeOf(parseInt(kind))]);
  for (int kind = 1; dice.size() < 5; ++kind)
    if (std::ranges::none_of(dice, [&](const Row& die) { return die[Dice::id] == std::to_string(kind); })) add(kind, 1);
  return dice;
}

bool isList(std::string_view deck) { return readInt(split(deck, ',')[0]).has_value(); }

// Replaces the account's deck by one that follows a single rule.
void chooseDeck(Account& account, const server::Content& content, const std::string& deck) {
  if (deck == "own") return;
  if (deck == "dealers") return resetHelpers(account, content);
  const auto dice = isList(deck) ? listedDice(account, deck) : bestDice(account, deck == "legendary");
  for (size_t place = 0; place < 5; ++place)
    account.numbers[size_t(5 * account[Number::currentSelectDeckPage] + 5) + place] = parseLong(dice.at(place)[Dice::index]);
}

struct Copy {
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / formatText("balance-{0}", getpid()),
                              file = folder / "accounts.db";

  explicit Copy(const std::filesystem::path& original) {
    std::filesystem::create_directories(folder);
    std::filesystem::copy_file(original, file);
  }
  ~Copy() { std::filesystem::remove_all(folder); }
};

struct Score {
  int duels = 0, won = 0, lead = 0;

  void add(const Outcome& outcome) { ++duels, won += outcome.winner == 0, lead += outcome.lead; }
  Score& operator+=(const Score& other) { return *this = {duels + other.duels, won + other.won, lead + other.lead}; }
};
using Scores = std::map<int, Score>;  // by player

void printRow(int first, int last, const Scores& scores) {
  Score sum;
  for (const auto& [player, score] : scores) sum += score;
  if (sum.duels == 0) return;
  const float share = float(sum.won) / float(sum.duels);
  float spread = 0;  // each player keeps a deck, so the results of their duels are similar
  for (const auto& [player, score] : scores) spread += std::pow(float(score.won) - share * float(score.duels), 2.0f);
  std::cout << formatText("{0} to {1}|{2}|{3}|{4:F0}|{5:F0}|{6:F1}\n", first, last, scores.size(), sum.duels, 100 * share,
                          200 * std::sqrt(spread) / float(sum.duels), double(sum.lead) / 5 / sum.duels);
}

}  // namespace

SavedPlayers::SavedPlayers(const Options& options) : options(options), file(options.accounts / "accounts.db") {
  std::map<std::string, std::vector<std::string>> found;
  for (const server::Score& score : server::Accounts(file).topScores({server::trophies}, matchesPerPlayer))
    found[score.id.substr(0, score.id.rfind('.'))].push_back(score.id);
  for (auto& [name, weeks] : found) {
    std::ranges::sort(weeks, {},
                      [](const std::string& id) { return parseInt(std::string_view(id).substr(id.rfind('.') + 1)); });
    players.push_back(std::move(weeks));
  }
  if (players.empty()) throw std::runtime_error("no accounts in " + file.string());
}

void SavedPlayers::play(LocalBattles& field, int player, const Done& done) const {
  const Copy copy(file);  // the server may change it
  server::Accounts originals(file);
  int64_t now = 0;
  const auto clock = [&] { return now; };
  server::World world{server::Content(files::shippedFolder() / "data"), server::Accounts(copy.file), clock, clock,
                      "127.0.0.1"};
  Account before;  // as it was after the last duel
  const std::vector<std::string>& weeks = players[size_t(player)];
  const int duels = options.battles / int(players.size());
  for (int duel = 0; duel < duels; ++duel) {
    const auto placeIn = [&](const auto& all) { return size_t(duel) * all.size() / size_t(duels); };
    const size_t turn = placeIn(options.decks);
    Account account = originals.load(weeks[placeIn(weeks)]).value();
    now = std::max(now, parseDate(account[Text::lastconnecttime]) + int64_t(turn) * 100 * dayMs);
    account.id = weeks[0];
    account.notes = before.notes;  // includes what the server has noted about the results
    for (const Number number : {Number::PVP_LoseStreak, Number::PvPCount}) account[number] = before[number];
    chooseDeck(account, world.content, options.decks[turn]);
    world.accounts.save(account);
    const Visitor visitor(world, account.id);
    GameManager::ReceiveUserData(visitor.signIn());
    const auto ask = [&](const std::string& data) { return visitor.ask(wire::PACKETTYPE::PT_Totalpacket, data); };
    field.findOpponent = [&] {
      const auto records = wire::readAnswer(ask(field.requests.back())).records;
      return std::ranges::find(records, int(wire::BT_::EnterPVP_AI), &wire::Record::type)->data;
    };
    Outcome outcome = fight(field, player * matchesPerPlayer + duel, [&](Battle_single& battle) {
      if (options.kept > 0 && isList(options.decks[turn])) battle.start(hoard(*battle.my_player_me, options.kept));
    });
    outcome.grade = int(account[Number::grade]), outcome.lead = opponentsLead(account);
    now += outcome.seconds * secondMs;
    for (const std::string& result : field.sent(wire::Totalpacket_type::BattleReward)) ask(result);
    before = world.accounts.load(account.id).value();
    done(outcome);
  }
}

void printSavedPlayers(std::vector<Outcome> all) {
  constexpr std::array groups{1, 2, 5, 7, 10, 15, 21};  // the first class of each group
  constexpr int groupSize = 20;
  std::array<Scores, groups.size() - 1> classes;
  std::map<int, Scores> groupsOfTwenty;
  std::ranges::sort(all, {}, &Outcome::match);
  int defeatsInRow = 0, maxDefeatsInRow = 0, player = -1;
  for (const Outcome& outcome : all) {
    if (std::exchange(player, outcome.match / matchesPerPlayer) != outcome.match / matchesPerPlayer) defeatsInRow = 0;
    classes.at(size_t(std::ranges::upper_bound(groups, outcome.grade) - groups.begin() - 1))[player].add(outcome);
    groupsOfTwenty[outcome.match % matchesPerPlayer / groupSize][player].add(outcome);
    defeatsInRow = outcome.winner == 0 ? 0 : defeatsInRow + 1;
    maxDefeatsInRow = std::max(maxDefeatsInRow, defeatsInRow);
  }
  constexpr const char* columns = "|players|duels|won %|±|opponents' lead, levels\n-|-|-|-|-|-\n";
  std::cout << "class" << columns;
  for (size_t i = 0; i < classes.size(); ++i) printRow(groups[i], groups[i + 1] - 1, classes[i]);
  std::cout << "\nduels" << columns;
  int minWins = groupSize;
  for (const auto& [place, scores] : groupsOfTwenty) {
    printRow(groupSize * place + 1, groupSize * place + groupSize, scores);
    for (const auto& [player, score] : scores)
      if (score.duels == groupSize) minWins = std::min(minWins, score.won);
  }
  std::cout << "\nlongest row of defeats: " << maxDefeatsInRow << "; fewest victories in twenty: " << minWins << '\n';
}
