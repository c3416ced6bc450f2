#include "matches.h"

#include "battle/board/special_skill.h"
#include "server/standing.h"
#include "tools/dealers.h"
#include "wire/battle_pay.h"

using namespace GameDataManager;

namespace {

bool dealsDamage(int kind) { return ::dealsDamage(tables(), kind); }

// Adds a random kind that passes the test and isn't in the deck yet.
void add(std::vector<int>& deck, Random& random, auto test) {
  const auto left = kindsWhere([&](int kind) { return test(kind) && !std::ranges::count(deck, kind); });
  deck.push_back(left[size_t(random.range(0, int(left.size())))]);
}

void fill(std::vector<int>& deck, Random& random) {
  for (const auto& [dealing, maxCount] : {std::pair{true, 3}, {false, 2}})
    while (deck.size() < 5 && std::ranges::count(deck, dealing, dealsDamage) < maxCount)
      add(deck, random, [=](int kind) { return !isAwakened(kind) && dealsDamage(kind) == dealing; });
}

// Typical players after one or nine weeks with half an hour a day, or after half a year with an hour and a half. In the
// first week, decks contain new legendary dice, and other dice have levels of the same strength.
struct Growth {
  std::array<int, 6> levels;  // by rarity
  int critical;               // critical damage, in percent
  int runeGrade;
};

Growth growthIn(int week) {
  if (week < 9) return {{12, 11, 10, 7, 7, 7}, 650, 2};
  if (week < 26) return {{15, 14, 13, 10, 10, 10}, 900, 3};
  return {{17, 16, 16, 14, 14, 13}, 1300, 4};
}

// Five small runes of each colour: equally many for attack, critical hits and speed.
std::string runesOf(int grade) {
  std::string page;
  int kind = 0;
  for (const int colour : {0, 30, 60}) {
    std::string group = "0";
    for (int place = 0; place < 5; ++place) addItem(group, '#', std::to_string(colour + 3 * grade + 1 + kind++ % 3));
    addItem(page, '*', group);
  }
  return page;
}

Fighter grown(const std::vector<int>& deck, int castle, const Growth& growth) {
  Fighter fighter{.castle = castle, .critical = growth.critical, .runes = runesOf(growth.runeGrade)};
  std::copy_n(deck.begin(), 5, fighter.dice.begin());
  std::ranges::transform(deck, fighter.classes.begin(),
                         [&](int kind) { return growth.levels.at(size_t(gradeOf(kind) - 1)); });
  return fighter;
}

}  // namespace

// A strategy that the computer never uses: keeps up to `maxCount` dice of the deck's first kind, powers them up first, and
// merges only the others.
Routine hoard(player& side, int maxCount) {
  side.UserAIDelayTime = side.fAI_DelayTime = 1e9f;
  const int kind = side.deck_character[0]->id;
  const auto press = [&](BattleMode::Button button, int slot = 0) {
    return BattleMode::current->onbutton(side.isme, button, slot, false, false);
  };
  for (;;) {
    co_await Seconds(0.5f);
    for (int slot = 0; slot < 5; ++slot)
      if (side.isSpecialSkill_FireReady[size_t(slot)])
        SpecialSkillManager::instance->FireSpecialSkillCoroutine(side.isme, slot);
    const auto dice = side.dice();
    const auto kept = std::ranges::count(dice, kind, [](const auto& die) { return die->id; });
    int slot = 0;
    while (slot < 4 && side.deck_character[size_t(slot)]->powUplevel == wire::maxPowerLevel) ++slot;
    if (kept > 2 && press(BattleMode::Button::deck_character_levelup, slot)) continue;
    if (press(BattleMode::Button::attack) || dice.size() < size_t(board::tiles)) continue;
    for (const auto& die : dice) {
      const bool isKept = die->id == kind;
      if (isKept && kept <= maxCount) continue;
      die->CombineTargetDice = die->FindNearCharacter(kind, isKept, true);
      if (!die->CombineTargetDice) continue;
      die->start(die->MoveToTargetCombine());
      break;
    }
  }
}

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
  if (!options.kinds.empty()) {
    const int kind = options.kinds[pair % options.kinds.size()];
    std::erase(first, kind);
    first.insert(first.begin(), kind);
  }
  fill(first, random);
  if (options.awakened) first[0] = server::awakenedForm(tables(), (second = first)[0]);
  else fill(second, random);
  const int castle = random.range(0, 2);
  const Growth growth = growthIn(options.week);
  Match match{grown(first, castle, growth), grown(second, castle, growth)};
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
    } else {  // the opponent plays as well and as fast as the player
      battle.my_player_you->iAI_Level = 2;
      battle.my_player_you->fAI_DelayTick = 1;
      battle.my_player_you->fAI_PaneltyTotalDamage = 0;
      if (options.kept > 0) battle.start(hoard(number % 2 ? *battle.my_player_you : *battle.my_player_me, options.kept));
    }
  });
}
