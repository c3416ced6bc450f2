#include "accounts.h"

#include <unistd.h>

#include <iostream>

#include "engine/date.h"
#include "net/central_manager.h"
#include "server/goods.h"
#include "server/rankings.h"
#include "server/standing.h"
#include "tools/visitor.h"

using server::Account, server::Dice, server::Number, server::Row, server::Text;

namespace {

constexpr int perLife = 10'000;  // so many matches have a life's numbers

// Of who raises only the dice that deal damage.
void forgetHelpers(Account& account, const server::Content& content) {
  for (Row& die : account.dice.rows)
    if (!dealsDamage(content, parseInt(die[Dice::id])))
      die[Dice::diceClass] = std::to_string(firstClass(content, die[Dice::id]));
}

// The deck of who goes by one thing alone.
void chooseDeck(Account& account, const server::Content& content, Decks decks) {
  if (decks == Decks::dealers) return forgetHelpers(account, content);
  const auto gradeOf = [&](const Row& die) { return content.number(server::diceTemplate_::grade, parseInt(die[Dice::id])); };
  std::vector<Row> dice = account.dice.rows;
  std::erase_if(dice, [&](const Row& die) { return isLent(die) || gradeOf(die) == 6; });
  std::ranges::stable_sort(dice, std::greater(), [&](const Row& die) {
    const int level = parseInt(die[Dice::diceClass]);
    return decks == Decks::highest ? level : gradeOf(die) == 4 ? 100 - level : level;
  });
  for (size_t place = 0; place < 5; ++place)
    account.numbers[size_t(5 * account[Number::currentSelectDeckPage] + 5) + place] = parseLong(dice.at(place)[1]);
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

}  // namespace

Lives::Lives(const std::filesystem::path& folder, Decks decks) : file(folder / "accounts.db"), decks(decks) {
  std::map<std::string, std::vector<std::string>> found;
  for (const server::Score& score : server::Accounts(file).best({server::trophies}, perLife))
    found[score.id.substr(0, score.id.rfind('.'))].push_back(score.id);
  for (auto& [name, weeks] : found) {
    std::ranges::sort(weeks, {},
                      [](const std::string& id) { return parseInt(std::string_view(id).substr(id.rfind('.') + 1)); });
    lives.push_back(std::move(weeks));
  }
  if (lives.empty()) throw std::runtime_error("no accounts in " + folder.string());
}

void Lives::play(LocalBattles& field, int life, int duels, const Done& done) const {
  const Copy copy(file);  // which the server may change
  int64_t now = 0, defeats = 0;
  const auto clock = [&] { return now; };
  server::World world{server::Content(files::shippedFolder() / "data"), server::Accounts(copy.file), clock, clock,
                      "127.0.0.1"};
  const auto& weeks = lives[size_t(life)];
  for (int duel = 0; duel < duels; ++duel) {
    Account account = world.accounts.load(weeks[size_t(duel) * weeks.size() / size_t(duels)]).value();
    now = parseDate(account[Text::lastconnecttime]);
    account[Number::PVP_LoseStreak] = defeats;
    account[Number::PvPCount] += duel;
    if (decks != Decks::own) chooseDeck(account, world.content, decks);
    world.accounts.save(account);
    const Visitor visitor(world, account.id);
    GameManager::ReceiveUserData(visitor.signIn());
    field.meet = [&] {
      const auto records = wire::readAnswer(visitor.ask(wire::Totalpacket_type::FindAI, "1")).records;
      return std::ranges::find(records, int(wire::BT_::EnterPVP_AI), &wire::Record::type)->data;
    };
    Outcome outcome = fight(field, life * perLife + duel, [](const Battle_single&) {});
    outcome.grade = int(account[Number::grade]);
    defeats = outcome.winner == 0 ? 0 : defeats + 1;
    done(outcome);
  }
}

void printClasses(std::vector<Outcome> all) {
  struct Score {
    int duels = 0, won = 0;
  };
  constexpr std::array groups{1, 2, 5, 7, 10, 15, 21};         // where each begins
  std::array<std::map<int, Score>, groups.size() - 1> scores;  // of each life
  std::ranges::sort(all, {}, &Outcome::match);
  int row = 0, longest = 0, longRows = 0, life = 0;
  for (const Outcome& outcome : all) {
    if (std::exchange(life, outcome.match / perLife) != outcome.match / perLife) row = 0;
    auto& [duels, won] = scores.at(size_t(std::ranges::upper_bound(groups, outcome.grade) - groups.begin() - 1))[life];
    ++duels;
    won += outcome.winner == 0;
    row = outcome.winner == 0 ? 0 : row + 1;
    longest = std::max(longest, row);
    longRows += row == 6;
  }
  std::cout << "class|lives|duels|won %|give or take\n-|-|-|-|-\n";
  for (size_t i = 0; i < scores.size(); ++i) {
    Score sum;
    for (const auto& [life, score] : scores[i]) sum.duels += score.duels, sum.won += score.won;
    if (sum.duels == 0) continue;
    const float share = float(sum.won) / float(sum.duels);
    float spread = 0;  // a life keeps its deck, so its duels come out alike
    for (const auto& [life, score] : scores[i]) spread += std::pow(float(score.won) - share * float(score.duels), 2.0f);
    std::cout << formatText("{0} to {1}|{2}|{3}|{4:F0}|{5:F0}\n", groups[i], groups[i + 1] - 1, scores[i].size(), sum.duels,
                            100 * share, 200 * std::sqrt(spread) / float(sum.duels));
  }
  std::cout << "longest row of defeats: " << longest << "; of more than five: " << longRows << '\n';
}
