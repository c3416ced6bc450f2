#include "set_up.h"

#include "engine/format.h"
#include "runes.h"
#include "standing.h"
#include "wire/skins.h"

namespace server {
namespace {

// Returns the die's skin with its level, and the bonus from all skins for this kind of die.
wire::DiceSkin skinOf(const Row& die, const Account& account, const Content& content) {
  const auto levelOf = [&](int skin) -> std::optional<int> {
    const Row* const owned = account.skins.find(std::to_string(skin));
    return owned ? std::optional(parseInt((*owned)[Skins::SKIN_LEVEL])) : std::nullopt;
  };
  const int skin = readInt(die[Dice::equipSkinId]).value_or(0);
  const auto level = levelOf(skin);
  if (!level) return {};
  const auto [attack, percent, speed] = wire::skinsOfKind(content, parseInt(die[Dice::id]), levelOf);
  return {skin, *level, attack, percent, speed};
}

wire::SkinStats skinsOwned(const Account& account, const Content& content) {
  wire::SkinStats sums{};
  for (const Row& skin : account.skins.rows)
    wire::addSkin(sums, content, parseInt(skin[Skins::ID]), parseInt(skin[Skins::SKIN_LEVEL]));
  return sums;
}

std::string winRate(const Account& account) {
  const int64_t won = account[Number::wincount], all = won + account[Number::losecount];
  return all == 0 ? "0" : formatText("{0:N0}", float(won) / float(all) * 100);
}

}  // namespace

wire::SetUp setUpOf(const Account& account, const Content& content) {
  wire::SetUp setUp;
  const auto deck = currentDeck(account);
  for (size_t slot = 0; slot < deck.size(); ++slot) {
    setUp.dice[slot] = {parseInt(deck[slot][Dice::id]), parseInt(deck[slot][Dice::diceClass])};
    setUp.skins[slot] = skinOf(deck[slot], account, content);
  }
  for (int colour = 0; colour < runeColours; ++colour) {
    const auto [attack, critical, speed] = wire::runeBonus(content, runesOf(account, colour));
    setUp.runes[size_t(colour)] = {attack, critical, speed};
    setUp.skills[size_t(colour)] = runesForSkills(account, content, colour) / 100;
    const Row* const big = account.bigRunes.find(runeAt(account, {currentRunePage(account), colour, 0}));
    if (big) wire::addBuffs(setUp.bigRunes, content, parseInt((*big)[BigRunes::id]), parseInt((*big)[BigRunes::level]));
  }
  const int64_t castle = account[Number::selectedCastleType];
  const std::string power = item(account[Text::CombatPower], 0);
  setUp.criticalDamage = std::to_string(criticalDamage(account));
  setUp.nickname = account[Text::nickname];
  setUp.trophy = std::to_string(account[Number::trophy]);
  setUp.grade = int(account[Number::grade]);
  setUp.castle = std::to_string(castle);
  setUp.combatPower = power.empty() ? "0" : power;
  setUp.castleLevel = std::to_string(account[castle == 0 ? Number::castleLv : Number::greatHallLv]);
  setUp.winRate = winRate(account);
  std::ranges::copy(skinsOwned(account, content), setUp.skinTotals.begin());
  setUp.masteries = account[Text::MasteryData];
  return setUp;
}

wire::SetUp setUpOf(const Account& account, const Content& content, const wire::SetUp& chosen) {
  wire::SetUp setUp = setUpOf(account, content);
  setUp.room = chosen.room;
  setUp.dice = chosen.dice;
  for (size_t slot = 0; slot < setUp.dice.size(); ++slot) {
    const auto& [kind, diceClass] = setUp.dice[slot];
    if (std::ranges::count(setUp.dice, kind, &wire::SetUp::Die::kind) > 1)
      throw std::runtime_error("the same kind of dice twice");
    const auto die = std::ranges::find_if(account.dice.rows, [&](const Row& die) {
      return parseInt(die[Dice::id]) == kind && parseInt(die[Dice::diceClass]) == diceClass;
    });
    if (die == account.dice.rows.end()) throw std::runtime_error("a die that the player doesn't own");
    setUp.skins[slot] = skinOf(*die, account, content);
  }
  return setUp;
}

}  // namespace server
