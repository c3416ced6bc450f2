#include "strongest.h"

#include <iostream>
#include <random>

#include "engine/format.h"

namespace {

using namespace GameDataManager;

using Deck = std::vector<int>;

struct Trial {
  Deck deck, against{};  // empty: random good decks
  int duels = 0, won = 0;

  double share() const { return double(won) / duels; }
};

class Search {
 public:
  Search(LocalBattles& field, const Options& options) : field(field), options(options), next(options.seed * 1'000'000) {}

  // Plays this many duels for each trial.
  void play(std::vector<Trial>& trials, int duels) {
    const auto optionsFor = [&](int number) {
      Options trialOptions = options;
      const Trial& trial = trials[size_t((number - next) / duels)];
      trialOptions.deck = trial.deck, trialOptions.against = trial.against;
      return trialOptions;
    };
    const auto outcomes = playAll(options.processes, int(trials.size()) * duels, [&](int job, const Done& done) {
      done(::play(field, optionsFor(next + job), next + job));
    });
    for (const Outcome& outcome : outcomes) {
      Trial& trial = trials[size_t((outcome.match - next) / duels)];
      ++trial.duels;
      trial.won += deckWon(outcome);
      played.push_back(duelOf(optionsFor(outcome.match), outcome));
    }
    next += int(trials.size()) * duels;
  }

  void learn() { strengths = strengthsIn(played); }

  // Returns the five dice that seem best, or improves a given deck by exchanging one die. A random part gives
  // little-known kinds a chance.
  Deck guess(Deck deck) {
    constexpr double synergy = 0.3;  // how much a die's value depends on the dice beside it
    std::map<double, int> mine, others;
    for (const int kind : kindsWhere([](int kind) { return !isAwakened(kind); })) {
      const auto& [value, deviation] = strengths[kind];
      const double guessed = value + std::normal_distribution<>(0, std::hypot(deviation, synergy))(random);
      (std::ranges::count(deck, kind) ? mine : others)[guessed] = kind;
    }
    if (!deck.empty()) std::erase(deck, mine.begin()->second);
    for (auto best = others.rbegin(); deck.size() < 5; ++best) deck.push_back(best->second);
    return deck;
  }

 private:
  LocalBattles& field;
  const Options& options;
  int next;
  std::vector<Duel> played;
  std::map<int, Strength> strengths;
  std::mt19937 random{unsigned(options.seed)};
};

std::string namesOf(const Deck& deck) {
  std::string names;
  for (const int kind : deck) addItem(names, ' ', formatText("{0} ({1})", cell(diceTemplate_::name, kind), kind));
  return names;
}

void print(const Trial& trial) {
  std::cout << formatText("{0:F0} % ± {1:F0}  {2}", 100 * trial.share(), 100 * marginOfError(trial.share(), trial.duels),
                          namesOf(trial.deck));
  if (!trial.against.empty()) std::cout << "  against  " << namesOf(trial.against);
  std::cout << std::endl;
}

}  // namespace

// Starts with several decks, exchanges one die at a time, and keeps what wins more. This takes about twelve times as many
// battles as the options say.
void searchStrongest(LocalBattles& field, const Options& options) {
  constexpr int beginnings = 4, exchanges = 8, rounds = 4;
  const int few = options.battles / 32, more = options.battles / 10, fresh = options.battles / 2;
  Search search(field, options);
  std::vector<Trial> any(1);
  search.play(any, options.battles);
  search.learn();
  std::vector<Trial> best(beginnings);
  for (Trial& trial : best) trial.deck = search.guess({});
  search.play(best, more);
  for (int round = 0; round < rounds; ++round) {
    search.learn();
    std::vector<Trial> tried, promising;
    for (const Trial& trial : best)
      for (int i = 0; i < exchanges; ++i) tried.push_back({search.guess(trial.deck)});
    search.play(tried, few);
    for (auto group = tried.begin(); group != tried.end(); group += exchanges) {
      std::partial_sort(group, group + 2, group + exchanges, [](const Trial& a, const Trial& b) { return a.won > b.won; });
      promising.insert(promising.end(), group, group + 2);
    }
    search.play(promising, more);
    for (size_t i = 0; i < promising.size(); ++i)
      if (promising[i].share() > best[i / 2].share()) best[i / 2] = promising[i];
  }
  for (Trial& trial : best) trial.duels = trial.won = 0;  // counts again, as some were chosen by luck
  search.play(best, fresh);
  std::ranges::sort(best, std::greater(), &Trial::share);
  std::ranges::for_each(best, print);
  std::vector<Trial> meetings{{best[0].deck, best[1].deck}, {best[0].deck, best[2].deck}, {best[1].deck, best[2].deck}};
  search.play(meetings, fresh);
  std::ranges::for_each(meetings, print);
}
