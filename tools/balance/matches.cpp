#include "matches.h"

using namespace GameDataManager;

namespace {

bool dealsDamage(int kind) {
  constexpr int mainDealer = 3;
  return number(diceTemplate_::AiType, kind) == mainDealer;
}

int awakenedForm(int kind) {
  int row = 1;
  while (number(AwakeHeroTemplate_::OriginIndex, row) != kind) ++row;
  return number(AwakeHeroTemplate_::TargetIndex, row);
}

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
  const Levels levels = late ? Levels{17, 16, 16, 14, 15, 13} : Levels{15, 14, 13, 10, 10, 10};
  Fighter fighter{.castle = castle, .critical = 800};
  std::ranges::copy(deck, fighter.dice.begin());
  std::ranges::transform(deck, fighter.classes.begin(), [&](int kind) { return levels.at(size_t(gradeOf(kind) - 1)); });
  return fighter;
}

}  // namespace

Duel duelOf(const Options& options, const Outcome& outcome) {
  const Match match = matchOf(options, outcome.match);
  return {{match[0].dice, match[1].dice}, outcome.winner};
}

bool deckWon(const Outcome& outcome) { return outcome.winner == outcome.match % 2; }

int gradeOf(int kind) { return number(diceTemplate_::grade, kind); }
bool isAwakened(int kind) { return gradeOf(kind) == 5; }

std::vector<int> kindsWhere(const std::function<bool(int kind)>& test) {
  std::vector<int> found;
  for (int kind = 1; kind < rows(Table::DiceTemplate); ++kind)
    if (cell(diceTemplate_::use, kind) == "1" && test(kind)) found.push_back(kind);
  return found;
}

Match matchOf(const Options& options, int number) {
  const auto pair = size_t(number / 2);
  Random random{pair};
  std::vector<int> first = options.deck, second = options.against;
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
  if (number % 2) std::swap(match[0], match[1]);
  return match;
}

Outcome play(LocalBattles& field, const Options& options, int number) {
  const Match match = matchOf(options, number);
  field.me = match[0], field.you = match[1];
  makeAccount(field.me);
  if (options.newcomer) playerinfo::Data_int[playerinfo::ST_characterdata_int::PvPCount] = 0;
  return fight(field, number, [&](Battle_single& battle) {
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
