/*
 * Turns the words of a command line into the settings of a duel and its timed steps, and makes up
 * such words at random. Plan takes the words it knows as settings and hands any other one to Step,
 * whose constructor checks it and throws. randomPlan returns words in the same syntax and not a
 * Plan, so a change of the syntax has to be made on both sides.
 */
#include "plan.h"

#include <numeric>

#include "battle/base/kinds.h"
#include "engine/enum_names.h"
#include "engine/format.h"
#include "tools/arguments.h"
#include "wire/battle_messages.h"

namespace {

bool isMoment(std::string_view name) {
  return enumNamed<wire::stage_type, 13>(name) || name == "cleared" || name == "lastLife";
}

// "80,120" gives {80, 120}. A single number counts for the first player only: "80" gives {80, 0}.
std::array<int, 2> both(std::string_view text) {
  const auto parts = split(text, ',');
  return {parseInt(parts.at(0)), parts.size() > 1 ? parseInt(parts[1]) : 0};
}

// "1.2.3,7.8" gives {1, 2, 3} and {7, 8}. A player who isn't named keeps an empty deck, and a
// third one is ignored.
std::array<std::vector<int>, 2> decks(std::string_view text) {
  std::array<std::vector<int>, 2> decks;
  const auto players = split(text, ',');
  for (size_t i = 0; i < decks.size() && i < players.size(); ++i)
    for (const auto kind : split(players[i], '.')) decks[i].push_back(parseInt(kind));
  return decks;
}

}  // namespace

// "1 away bossspawn:2+1.5 8" becomes player 0, What::away, moment "bossspawn:2", after 1.5 and
// length 8.
Step::Step(std::string_view text) : text(text) {
  const auto words = split(text, ' ');
  if (words.size() < 3) throw std::runtime_error("a step needs a player, an action and a time: " + this->text);
  player = parseInt(words[0]) - 1;
  // The 7 has to grow with the enumerators of What.
  const auto kind = enumNamed<What, 7>(words[1]);
  if (player < 0 || player > 1 || !kind) throw std::runtime_error("unknown player or action: " + this->text);
  what = *kind;
  const auto when = split(words[2], '+');
  // A plain number leaves the moment empty and so counts from the start. In a moment, only the
  // part before the colon is checked, but the whole is kept.
  if (const auto second = readFloat(when[0])) after = *second;
  else if (isMoment(when[0].substr(0, when[0].find(':')))) moment = when[0];
  else throw std::runtime_error("unknown moment: " + this->text);
  if (when.size() > 1) after = parseFloat(when[1]);
  if (words.size() > 3) length = parseFloat(words[3]);
}

Plan::Plan(std::span<const std::string> words) {
  for (const auto& [name, value] : argumentsIn(words)) {
    if (name == "pvp" || name == "coop") mode = name == "pvp" ? 1 : 2;
    else if (name == "random") random = true;
    else if (name == "--trace") trace = true;
    else if (name == "--battles") battles = parseInt(value);
    else if (name == "--speed") speed = parseInt(value);
    else if (name == "--late") delay = both(value);
    else if (name == "--loss") loss = both(value);
    else if (name == "--dice") dice = decks(value);
    else steps.emplace_back(name);
  }
}

std::vector<Step> Plan::stepsOf(int player) const {
  std::vector<Step> own;
  std::ranges::copy_if(steps, std::back_inserter(own), [=](const Step& step) { return step.player == player; });
  return own;
}

// A random plan: both play for a minute or two. A few times one of them loses the connection, mostly just when something
// happens.
std::vector<std::string> randomPlan(Random& random) {
  // A choice that is listed twice comes up twice as often. range leaves out its upper end.
  const auto one = [&](auto... from) { return std::array{std::string(from)...}[size_t(random.range(0, sizeof...(from)))]; };
  const auto tenths = [&](int from, int to) { return toText(float(random.range(from, to)) / 10, "0.#"); };
  const auto moment = [&] {
    if (random.range(0, 4) == 0) return tenths(0, 900);
    const std::string stage =
        one("readyToStart", "startwave", "normal", "bossspawn_prevReaction", "bossspawn", "bosstime", "cleared", "lastLife");
    const bool once = stage == "readyToStart" || stage == "lastLife";
    return stage + (once ? "" : one("", ":2", ":3")) + "+" +
           one(tenths(0, 5), tenths(0, 25), tenths(0, 150));  // up to 15 seconds, as bosses cast slowly
  };
  std::vector<std::string> words{one("pvp", "coop")};
  const auto delay = [&] { return one("0", "0", std::to_string(random.range(20, 500))); };
  words.push_back("--late=" + delay() + "," + delay());
  const auto loss = [&] { return one("0", "0", std::to_string(random.range(1, 20))); };
  words.push_back("--loss=" + loss() + "," + loss());
  for (int left = random.range(1, 4); left > 0; --left) {
    const std::string what = one("away", "away", "away", "cut", "cut", "silence", "moves", "dies") + " " + moment() + " " +
                             one(tenths(3, 20), tenths(10, 80), tenths(50, 250));
    // 0 and 2 stand for player 1, 1 and 3 for player 2, and 4 for both at the same moment.
    const int who = random.range(0, 5);
    for (const int player : {1, 2})
      if (who == 4 || who % 2 + 1 == player) words.push_back(std::to_string(player) + " " + what);
  }
  const auto deck = [&] {
    std::vector<int> kinds(int(dicekind::max) - 1);
    std::iota(kinds.begin(), kinds.end(), 1);
    std::string text;
    // A shuffle that stops after five places: each swaps with itself or a later one, so no kind
    // comes twice.
    for (size_t i = 0; i < 5; ++i) {
      std::swap(kinds[i], kinds[size_t(random.range(int(i), int(kinds.size())))]);
      addItem(text, '.', kinds[i]);
    }
    return text;
  };
  const std::string mine = deck();
  words.push_back("--dice=" + mine + "," + deck());
  const std::string tired = std::to_string(random.range(20, 150));
  for (const char* player : {"1", "2"}) words.push_back(player + (" rests " + tired));
  // words[0] is the mode, so that word has to be pushed first.
  if (words[0] == "pvp" && random.range(0, 4) == 0) words.push_back(one("1", "2") + " givesup " + moment());
  return words;
}
