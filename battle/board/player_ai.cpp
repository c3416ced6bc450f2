// Computer players. They use the same actions as a player: summon, power up, merge, fire.
#include "battle/base/kinds.h"
#include "battle/board/character.h"
#include "battle/board/special_skill.h"
#include "battle/enemies/monstergenerate.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "engine/clock.h"
#include "engine/format.h"

using namespace GameDataManager;
using battletype = BattleManager::battletype;
using Button = BattleMode::Button;

namespace {

using Dice = std::vector<Ref<Character>>;

// The role comes from the AiType column of the dice table, looked up by the die's id and cast
// without a range check, so the numbers there must match the order of player::AIType.
player::AIType roleOf(const Character& die) { return player::AIType(number(diceTemplate_::AiType, die.id)); }

// True if moving a joker makes no sense. It swaps places with other kinds, which only helps when the other die gets a rune.
bool isPointless(const Character& die, const Character& into) {
  return isJoker(die.kind()) && !isJoker(into.kind()) && (!isRune(die.rune_SpriteName) || isRune(into.rune_SpriteName));
}

// The nearest partner of any kind comes first. If moving a joker there is pointless, only dice of
// its own kind remain. The result may be empty, which merge() accepts and refuses.
Ref<Character> partnerOf(const Ref<Character>& die) {
  const auto nearest = die->FindNearCharacter(-1, true, true).get<Character>();
  return nearest && isPointless(*die, *nearest) ? die->FindNearCharacter(die->id, true, true).get<Character>() : nearest;
}

// True means that the move has started, not that the dice have merged. Setting CombineTargetDice
// before the routine starts keeps a later call from sending the same die off again; only the
// moving die is checked for this, not its target. Empty references give false, so callers can pass
// search results unchecked.
bool merge(const Ref<Character>& die, const Ref<Character>& into) {
  if (!die || !into || die->CombineTargetDice || isPointless(*die, *into)) return false;
  die->CombineTargetDice = into->node();
  die->start(die->MoveToTargetCombine());
  return true;
}

// Everything a computer player does with SP goes through the same button handler as a real press,
// and its result tells the strategies whether to try something else.
bool press(const player& side, Button button, int slot = 0) {
  return BattleMode::current->onbutton(side.isme, button, slot, false, false);
}
bool summon(const player& side) { return press(side, Button::attack); }

bool deckHas(const player& side, auto test) {
  return std::ranges::any_of(side.deck_character, [&](const auto& die) { return die && test(*die); });
}
bool deckHasSpaceMatter(const player& side) {
  return deckHas(side, [](const Character& die) { return isSpaceMatter(die.kind()); });
}

// Fires the first skill that is ready, if a monster is too near, or if co-op's shared lane has an unhurt boss or a crowd.
bool fireSkill(const player& side) {
  const bool coop = BattleManager::instance->isCoop();
  const auto& monsters = monstergenerate::instance->targets(side.isme);
  // Empty entries are skipped here, yet they still count in monsters.size() below.
  const bool needed = std::ranges::any_of(monsters, [&](const auto& monster) {
    if (!monster) return false;
    if (!coop) return monster->movetype == 3;
    return monster->movetype == 2 && ((monster->isBoss() && monster->hp >= monster->hp_max) || monsters.size() >= 6);
  });
  // Without a monster that calls for it, the loop does not run at all. A ready skill that fails to
  // fire leaves the turn to the next slot.
  for (int slot = 0; needed && slot < 5; ++slot)
    if (side.isSpecialSkill_FireReady[size_t(slot)] &&
        SpecialSkillManager::instance->FireSpecialSkillCoroutine(side.isme, slot))
      return true;
  return false;
}

bool useJokers(const player& side) {
  const bool hasSpaceMatter = deckHasSpaceMatter(side);
  const bool hasFirst = deckHas(side, [](const Character& die) { return roleOf(die) == player::AIType::First; });
  for (const auto& joker : side.dice()) {
    if (!isJoker(joker->kind())) continue;
    Ref<Character> target = joker->FindNearCharacter(int(dicekind::space_matter), true, true).get<Character>();
    if (!target) target = joker->FindNearCharacter(int(dicekind::awake_space_matter), true, true).get<Character>();
    if (!target) target = partnerOf(joker);
    // A joker is only spent on a die with exactly its own stars, and never on another joker, which
    // partnerOf() may well return.
    if (!target || target->stargrade != joker->stargrade || isJoker(target->kind())) continue;
    const auto role = roleOf(*target);
    const bool dealer = role == player::AIType::MainDealer;
    // The composition of the deck decides who deserves a joker. With space matter in it, only main
    // dealers of four stars or more do; with a First kind, those and the First dice; otherwise any
    // main dealer. Space matter itself is exempt from this test.
    const bool isWorthIt = hasSpaceMatter ? dealer && target->stargrade > 3
                           : hasFirst     ? (dealer && target->stargrade > 3) || role == player::AIType::First
                                          : dealer;
    // merge() can still refuse, because a joker only moves from a rune to a tile without one; then
    // the next joker gets its chance.
    if ((isSpaceMatter(target->kind()) || isWorthIt) && merge(joker, target)) return true;
  }
  return false;
}

// For kinds of which one die on the board is enough: keeps the one with the most stars and merges the others.
bool mergeSolo(const player& side, const Character& kind) {
  struct Pair {
    Ref<Character> die, target;
  };
  // Here highest collects pairs whose partner has at least the most stars seen so far, and all
  // collects every pair. A die without a partner can raise stars without clearing highest, so old
  // pairs may stay in it until the last loop filters them.
  std::vector<Pair> highest, all;
  int stars = 0;
  for (const auto& die : side.dice()) {
    if (die->id != kind.id) continue;
    const auto partner = partnerOf(die);
    if (partner) {
      if (partner->stargrade >= stars) {
        if (partner->stargrade > stars) highest.clear();
        highest.push_back({die, partner});
        stars = partner->stargrade;
      }
      all.push_back({die, partner});
    }
    stars = std::max(stars, die->stargrade);
  }
  const bool many = highest.size() > 2;
  // More than two pairs at the top means one of them may merge; otherwise only dice below the top
  // do. If partners have equal stars, three dice of two stars give three pairs, so the first
  // merges. With two dice of three stars and a pair of two stars, the lower pair merges and the
  // top stays.
  for (const Pair& pair : many ? highest : all)
    if ((pair.die->stargrade == stars) == many) return merge(pair.die, pair.target);
  return false;
}

// Merges a die that serves best by merging early. Mimics only merge with each other.
bool mergeFirst(const Ref<Character>& die) {
  // The search names the mimic kind for every die and only the flag differs, so the flag must be
  // true for mimics alone.
  const bool mimic = die->kind() == dicekind::mimic;
  return merge(die, die->FindNearCharacter(int(dicekind::mimic), mimic, true).get<Character>());
}

// Merges two wildcards if there are enough to get one with as many stars as a target: two with one star less, or eight with
// two stars less.
bool mergeWildcards(const Dice& targets, const Dice& wildcards) {
  for (const auto& target : targets) {
    size_t need = 2;
    // For a target of four stars this asks for 2 wildcards of three stars, then 8 of two, then 32
    // of one. The board has only 15 tiles, so the last round cannot succeed. A target of one star
    // gets no round.
    for (int stars = target->stargrade - 1; stars >= 1; --stars, need *= 4) {
      Dice chabakies, jokers;
      for (const auto& die : wildcards) {
        if (die->stargrade != stars) continue;
        (isChabaky(die->kind()) ? chabakies : jokers).push_back(die);
        // The moving die is always a chabaky, since a joker would fall under isPointless(). At
        // least one is therefore required, however many jokers there are.
        if (chabakies.size() + jokers.size() < need || chabakies.empty()) continue;
        // A joker is the preferred target. Without jokers, the count of at least two guarantees a
        // second chabaky.
        const auto other = !jokers.empty() ? jokers[0] : chabakies.size() > 1 ? chabakies[1] : Ref<Character>();
        if (merge(chabakies[0], other)) return true;
      }
    }
  }
  return false;
}

// Merges a wildcard into a main dealer. If the deck has space matter, that comes first until it has three stars, and only
// dealers with at least three stars get wildcards.
bool useWildcard(const player& side, const Ref<Character>& wildcard) {
  // Without space matter, dealers are tried in deck order and the first possible merge ends the
  // turn.
  if (!deckHasSpaceMatter(side)) {
    for (const auto& dealer : side.deck_character)
      if (dealer && roleOf(*dealer) == player::AIType::MainDealer)
        if (merge(wildcard, wildcard->FindNearCharacter(dealer->id, true, true).get<Character>())) return true;
    return false;
  }
  Dice wildcards, spaceMatter, dealers;
  for (const auto& die : side.dice()) {
    if (isWildcard(die->kind())) wildcards.push_back(die);
    const bool isLowSpaceMatter = isSpaceMatter(die->kind()) && die->stargrade < 3;
    const bool dealer = roleOf(*die) == player::AIType::MainDealer;
    // Dice with the wildcard's own stars can take it at once. Those with other stars are only
    // collected, as targets for which mergeWildcards() may first build a matching wildcard.
    if (die->stargrade == wildcard->stargrade) {
      if (die != wildcard && (isLowSpaceMatter || (dealer && wildcard->stargrade >= 3)) && merge(wildcard, die)) return true;
    } else if (isLowSpaceMatter) {
      spaceMatter.push_back(die);
    } else if (dealer && die->stargrade >= 3) {
      dealers.push_back(die);
    }
  }
  return mergeWildcards(spaceMatter, wildcards) || mergeWildcards(dealers, wildcards);
}

bool raiseSpaceMatter(const player& side, const Ref<Character>& spaceMatter) {
  // A successful summon returns false, so develop() goes on with its next die instead of ending
  // the turn.
  if (spaceMatter->stargrade == 1 && summon(side)) return false;
  for (const auto& die : side.dice()) {
    // Up to three stars, a chabaky of equal stars merges straight into the space matter. Otherwise
    // dice one star below it are merged to catch up: for space matter of three stars, those of
    // two. Main dealers of three stars or more are left out of that.
    if (spaceMatter->stargrade <= 3 && die->stargrade == spaceMatter->stargrade) {
      if (isChabaky(die->kind()) && merge(die, spaceMatter)) return true;
    } else if (spaceMatter->stargrade == die->stargrade + 1 && !isSpaceMatter(die->kind()) &&
               (roleOf(*die) != player::AIType::MainDealer || die->stargrade <= 2)) {
      if (merge(die, partnerOf(die))) return true;
    }
  }
  return false;
}

// Takes at most one merge or power-up per call, in order of urgency: wildcards and space matter,
// power-ups, a summon, and merging for room. The dice are a snapshot from the start, so a summon
// on the way does not show in it.
bool develop(const player& side) {
  std::array<int, 5> strong{};  // main dealers of three stars and more, by deck slot
  const Dice dice = side.dice();
  for (const auto& die : dice) {
    if (isWildcard(die->kind()) && useWildcard(side, die)) return true;
    if (isSpaceMatter(die->kind()) && raiseSpaceMatter(side, die)) return true;
    const int slot = side.deckSlotOf(die->id);
    if (slot >= 0 && roleOf(*die) == player::AIType::MainDealer && die->stargrade >= 3) ++strong[size_t(slot)];
  }
  for (size_t slot = 0; slot < strong.size(); ++slot) {
    // The wanted level grows with the number of strong dice. Two of them allow a press at levels 1
    // and 2 but not at 3; with none, a dealer at level 1 stays there.
    const auto dealer = side.deck_character[slot];
    if (dealer && roleOf(*dealer) == player::AIType::MainDealer && dealer->powUplevel < strong[slot] + 1 &&
        press(side, Button::deck_character_levelup, int(slot)))
      return true;
  }
  const bool hasRoom = dice.size() < size_t(board::tiles);
  // Ordinary merging waits for a full board. The summon is tried first even then, and a successful
  // one also returns false, which makes the next decision come sooner.
  if (summon(side) || hasRoom) return false;
  Ref<Character> lowest;
  for (const auto& die : dice) {
    const auto partner = partnerOf(die);
    if (!partner) continue;
    // A First partner is merged at once, without looking for a die with fewer stars.
    if (roleOf(*partner) == player::AIType::First) return merge(die, partner);
    if (!lowest || die->stargrade < lowest->stargrade) lowest = die;
  }
  return lowest && merge(lowest, partnerOf(lowest));
}

// The order is the priority: skills and jokers go before merges by role, and develop() runs only
// if none of these acted.
bool decide(const player& side) {
  if (fireSkill(side) || useJokers(side)) return true;
  for (const auto& die : side.dice()) {
    const auto role = roleOf(*die);
    if (role == player::AIType::SoloUtil && mergeSolo(side, *die)) return true;
    if (role == player::AIType::First && mergeFirst(die)) return true;
  }
  return develop(side);
}

// The delay belongs to the caller and carries over between updates. After an action the wait is
// half a tick to a full one, such as 0.75 to 1.5 seconds for a tick of 1.5; otherwise it looks
// again after 0.25 to 0.5.
void think(const player& side, float& delay, float tick) {
  if (delay > 0) delay -= Clock::delta();
  else delay = decide(side) ? ruleRandom.range(tick / 2, tick) : ruleRandom.range(0.25f, 0.5f);
}

// Simple strategies, for beginners' opponents and for auto-play.

bool powerUpAny(const player& side) {
  if (side.OncePowUp_Auto && side.isme) return false;
  for (size_t slot = 0; slot < side.deck_character.size(); ++slot)
    if (side.deck_character[slot] && side.deck_character[slot]->diceClass >= 1) {
      // The result of the press is ignored: the first usable slot counts as the action, so
      // Battle_Auto() does not go on to merge in that turn.
      press(side, Button::deck_character_levelup, int(slot));
      return true;
    }
  return false;
}

// Merges dice with the fewest stars first. Dice on runes only merge if there is no other pair.
bool mergeAny(const player& side) {
  Dice dice = side.dice();
  std::erase_if(dice, [](const auto& die) { return isSpaceMatter(die->kind()); });
  std::ranges::stable_sort(dice, {}, [](const auto& die) { return die->stargrade; });
  Ref<Character> onRune, target;
  for (const auto& die : dice) {
    const auto partner = partnerOf(die);
    // Space matter was removed as the moving die above, but it can still turn up as a partner.
    if (!partner || isSpaceMatter(partner->kind())) continue;
    if (!isRune(die->rune_SpriteName)) return merge(die, partner);
    onRune = die, target = partner;
  }
  return merge(onRune, target);
}

}  // namespace

void player::Battle_single_AIPlayer_Update() {
  if (iAI_Level == 2) return think(*this, fAI_DelayTime, fAI_DelayTick);
  if (fAI_DelayTime > 0) {
    fAI_DelayTime -= Clock::delta();
    return;
  }
  const int count = int(dice().size());
  const bool firstLesson = playerinfo::Data_int[playerinfo::ST_characterdata_int::tutorialindex] == 1;
  // Returns without setting a delay, so the opponent resumes as soon as its dice drop below the
  // limit of the first lesson.
  if (firstLesson && count >= number(systemDataTemplateID_::TutorialBattle_Balance, 1)) return;
  // Below nine dice it always summons; from nine on the choice is drawn.
  const int choice = count < 9 ? 2 : ruleRandom.range(0, 3);
  if (choice == 2) summon(*this);
  if (choice == 1) powerUpAny(*this);
  if (choice == 0) mergeAny(*this);
  fAI_DelayTime = count < 4 ? 0.5f : ruleRandom.range(fAI_DelayTick / 2, fAI_DelayTick);
}

void player::Battle_Coop_AIPlayer_Update() { think(*this, fAI_DelayTime, fAI_DelayTick); }
// Has its own countdown, apart from fAI_DelayTime, and a tick of 1: half a second to a second
// after an action.
void player::UserAIProcess() { think(*this, UserAIDelayTime, 1); }

void player::Battle_Auto() {
  if (fAuto_DelayTime > 0) {  // acts about as fast as a player
    fAuto_DelayTime -= Clock::delta();
    return;
  }
  // A cell holds milliseconds, either one number or a range split by '#': 500#900 gives 0.5 to 0.9
  // seconds. Without the '#' both ends are equal.
  const auto delay = [](UserAutoSetting_ column) {
    const auto range = cell(column, 1);
    const size_t split = range.find('#');
    const float low = parseFloat(range.substr(0, split)),
                high = split == range.npos ? low : parseFloat(range.substr(split + 1));
    return ruleRandom.range(low, high) / 1000;
  };
  // Only a board below this count gets a summon, so merges that bring it under the count start
  // summoning again. The delay is set even if the summon fails.
  if (int(dice().size()) < number(UserAutoSetting_::FirstSummonCount, 1)) {
    summon(*this);
    fAuto_DelayTime = delay(UserAutoSetting_::Summon_Delay);
  } else if (powerUpAny(*this)) {
    fAuto_DelayTime = delay(UserAutoSetting_::PowUp_Delay);
  } else if (mergeAny(*this)) {
    fAuto_DelayTime = delay(UserAutoSetting_::Combine_Delay);
  }
}
