// The actions of players with their runes, and the bonuses of runes in battles.
#pragma once

#include "record.h"
#include "tables.h"

namespace wire {

// How many runes of one colour and grade it takes to make a better one.
constexpr int minRunesToFuse = 3, maxRunesToFuse = 8, bigRunesToRankUp = 5;

// The player's actions, numbered as in requests.
enum class RuneAct {
  selectPage,
  equipOne,
  unequip,
  fuseSelected,
  enhanceBig = 6,
  fuseHighest,
  rankUpBig,
  fuseMany = 11,
  rankUpMany,
  breakDownMany,
  lockSmall = 15,
  lockBig,
  equipBest,
  setOrder,
};

// The columns that the tables of small and of big runes have in common.
struct RuneColumns {
  columns::Column name, icon, colour, grade, rate;
};
constexpr RuneColumns runeColumns(bool isBig) {
  using Big = columns::BigRuneTemplate_;
  using Small = columns::RuneTemplate_;
  if (isBig) return {Big::Name_key, Big::Icon, Big::Type, Big::Grade, Big::Rate};
  return {Small::Name_key, Small::Icon, Small::Type1, Small::Grade, Small::rate};
}

struct RuneWork {  // the price and the chance of making a better rune
  int64_t gold = 0, stones = 0;
  int64_t chance = 0;  // in hundredths of a percent
  float percent() const { return float(chance) / 100; }
};
// These return what it takes to fuse runes into one of the next grade, and to raise the level of a big rune. None at the
// highest grade or level.
std::optional<RuneWork> fusionCost(const Tables& tables, bool isBig, int64_t grade, int64_t runes);
std::optional<RuneWork> enhancementCost(const Tables& tables, int64_t grade, int64_t level);

// Returns what the small runes of a group add to attack, critical chance and speed. A group lists the runes of one colour,
// joined by #: the key of the big rune, then the rows of the small ones. "0" is an empty place.
std::array<int, 3> runeBonus(const Tables& tables, std::string_view group);
// Returns what a group adds to special skills, in hundredths of a percent. `bigRune` is the row of the big rune, or 0.
float runesForSkills(const Tables& tables, std::string_view group, int bigRune);

// An effect of a big rune: it raises a bonus of the small runes of one colour. Higher levels raise it more.
struct RuneBuff {
  int row = 0, level = 0;  // row 0: no effect
  auto fields() { return std::tie(row, level); }
};
using RuneBuffs = record::List<std::vector<RuneBuff>, '#', '_'>;
void addBuffs(RuneBuffs& buffs, const Tables& tables, int bigRune, int level);

}  // namespace wire
