#include "set_up.h"

#include "engine/format.h"
#include "runes.h"
#include "standing.h"
#include "wire/skin_gains.h"

namespace server {
namespace {

// What the small runes of a colour add to attack, critical damage and speed.
std::array<int64_t, 3> runeBonus(const Account& account, const Content& content, int colour) {
  using enum RuneTemplate_;
  constexpr std::array columns{Attack, Critical, Speed};
  std::array<int64_t, 3> bonus{};
  for (int place = 1; place < runePlaces; ++place)
    if (const int rune = readInt(runeAt(account, {currentRunePage(account), colour, place})).value_or(0)) {
      const auto kind = size_t(content.number(Type2, rune) % 3);
      bonus[kind] += content.number(columns[kind], rune);
    }
  return bonus;
}

std::string buffsOf(const Row& bigRune, const Content& content) {
  std::string buffs;
  using enum BigRuneTemplate_;
  for (const BigRuneTemplate_ column : {BuffType1, BuffType2, BuffType3})
    addItem(buffs, '#', std::string(content.cell(column, parseInt(bigRune[BigRunes::id]))) + "_" + bigRune[BigRunes::level]);
  return buffs;
}

class Skin {  // of those that the player owns
  using enum SkinDiceTemplate_;

 public:
  Skin(const Row& row, const Content& content)
      : content(content), id(parseInt(row[Skins::ID])), level(parseInt(row[Skins::SKIN_LEVEL])) {}
  int64_t number(SkinDiceTemplate_ column) const { return content.number(column, id); }
  int64_t gain(SkinDiceTemplate_ first, SkinDiceTemplate_ more) const {
    return number(first) + wire::gainsUpTo(level, content.cell(more, id));
  }
  int64_t attack() const { return gain(AttackValue, AttackValueUp); }
  int64_t speed() const { return gain(ASpeedValue, ASpeedValueUp); }

 private:
  const Content& content;
  int id, level;
};

// The skin that a die wears, its level, and what all skins of this kind add.
wire::DiceSkin skinOf(const Row& die, const Account& account, const Content& content) {
  const Row* const skin = account.skins.find(die[Dice::equipSkinId]);
  if (!skin) return {};
  std::array<int64_t, 3> bonus{};  // attack, attack in percent, speed
  for (const auto id : split(content.cell(diceTemplate_::SkinIndex, parseInt(die[Dice::id])), '#'))
    if (const Row* const owned = account.skins.find(id)) {
      const Skin other(*owned, content);
      if (const int64_t type = other.number(SkinDiceTemplate_::AttackType); type == 1 || type == 2)
        bonus[size_t(type - 1)] += other.attack();
      bonus[2] += other.speed();
    }
  return {parseInt((*skin)[Skins::ID]), parseInt((*skin)[Skins::SKIN_LEVEL]), int(bonus[0]), int(bonus[1]), int(bonus[2])};
}

auto skinsOwned(const Account& account, const Content& content) {
  using enum SkinDiceTemplate_;
  enum { critical, skills, castleAttack, castleSpeed, hallAttack, hallSpeed, attack, speed, kinds };
  std::array<int64_t, kinds> sums{};
  for (const Row& row : account.skins.rows) {
    const Skin skin(row, content);
    const bool castle = skin.number(Tribetype) == 0;
    sums[critical] += skin.gain(CriticalDamage, CriticalDamage_Up);
    sums[skills] += skin.gain(SpecialSkillDamage, SpecialSkillDamage_Up);
    sums[castle ? castleAttack : hallAttack] += skin.gain(TribeAttack, TribeAttack_Up);
    sums[castle ? castleSpeed : hallSpeed] += skin.gain(TribeAttackSpeed, TribeAttackSpeed_Up);
    sums[attack] += skin.attack();
    sums[speed] += skin.speed();
  }
  return sums;
}

std::string winRate(const Account& account) {
  const int64_t won = account[Number::wincount], all = won + account[Number::losecount];
  return all == 0 ? "0" : formatText("{0:N0}", float(won) / float(all) * 100);
}

}  // namespace

wire::SetUp setUpOf(const Account& account, const Content& content, wire::SetUp setUp) {
  for (size_t slot = 0; slot < setUp.dice.size(); ++slot) {
    const auto& [kind, diceClass] = setUp.dice[slot];
    const auto die = std::ranges::find_if(account.dice.rows, [&](const Row& die) {
      return parseInt(die[Dice::id]) == kind && parseInt(die[Dice::diceClass]) == diceClass;
    });
    if (die == account.dice.rows.end()) throw std::runtime_error("a die that the player doesn't own");
    setUp.skins[slot] = skinOf(*die, account, content);
  }
  setUp.bigRunes.clear();
  for (int colour = 0; colour < runeColours; ++colour) {
    const auto [attack, critical, speed] = runeBonus(account, content, colour);
    setUp.runes[size_t(colour)] = {int(attack), int(critical), int(speed)};
    setUp.skills[size_t(colour)] = float(runesForSkills(account, content, colour, true)) / 100;
    const Row* const big = account.bigRunes.find(runeAt(account, {currentRunePage(account), colour, 0}));
    if (big) addItem(setUp.bigRunes, '#', buffsOf(*big, content));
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

}  // namespace server
