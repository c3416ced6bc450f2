// What players do with their runes, and what these add to battles.
#pragma once

#include "record.h"
#include "tables.h"

namespace wire {

// So many of one colour and grade become a better one.
constexpr int fewestToFuse = 3, mostToFuse = 8, bigRunesToRankUp = 5;

// As requests number it.
enum class RuneAct {
  turnPage,
  equipOne,
  takeOff,
  fuseThem,
  enhanceBig = 6,
  fuseHighest,
  rankUpBig,
  fuseMany = 11,
  rankUpMany,
  breakThemDown,
  lockSmall = 15,
  lockBig,
  equipBest,
  setOrder,
};

// Where the tables of small and of big runes tell the same.
struct RuneColumns {
  columns::Column name, icon, colour, grade, rate;
};
constexpr RuneColumns runeColumns(bool isBig) {
  using Big = columns::BigRuneTemplate_;
  using Small = columns::RuneTemplate_;
  if (isBig) return {Big::Name_key, Big::Icon, Big::Type, Big::Grade, Big::Rate};
  return {Small::Name_key, Small::Icon, Small::Type1, Small::Grade, Small::rate};
}

struct RuneWork {  // what it takes to make runes better
  int64_t gold = 0, stones = 0;
  int64_t chance = 0;  // in hundredths of a percent
  float percent() const { return float(chance) / 100; }
};
std::optional<RuneWork> fusing(const Tables& tables, bool isBig, int64_t grade,
                               int64_t runes);                                          // none: it is the best grade
std::optional<RuneWork> enhancing(const Tables& tables, int64_t grade, int64_t level);  // a big one; none: the highest level

// A group holds the runes of one colour, by #: the key of its big rune, then the rows of its small ones; "0" is an empty
// place. Its small ones add to attack, critical damage and speed.
std::array<int, 3> runeBonus(const Tables& tables, std::string_view group);
// What it adds to special skills, in hundredths of a percent. The big rune is a row as well, 0 for none.
float runesForSkills(const Tables& tables, std::string_view group, int bigRune);

// What a big rune does for the others of its colour, the more the higher its level.
struct RuneBuff {
  int row = 0, level = 0;  // row 0: nothing
  auto fields() { return std::tie(row, level); }
};
using RuneBuffs = record::List<std::vector<RuneBuff>, '#', '_'>;
void addBuffs(RuneBuffs& buffs, const Tables& tables, int bigRune, int level);

}  // namespace wire
