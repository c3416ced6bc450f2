// The player's runes and the three pages on which they stand. A page has three colours, each of these a big rune and
// five small ones.
#pragma once

#include "request.h"

namespace server {

constexpr int runePages = 3, runeColours = 3, runePlaces = 6;
struct RunePlace {
  int page, colour, place;
};

int currentRunePage(const Account& account);
std::string runeAt(const Account& account, const RunePlace& at);  // "0": none
std::string runesOf(const Account& account, int colour);          // a group of the current page
void putRune(Account& account, const RunePlace& at, std::string_view rune);
int64_t copiesOn(const Account& account, int page, int colour, std::string_view rune);

// Where the tables of small and of big runes tell the same.
struct RuneColumns {
  Column name, colour, grade, rate;
};
constexpr RuneColumns runeColumns(bool isBig) {
  using Big = BigRuneTemplate_;
  using Small = RuneTemplate_;
  if (isBig) return {Big::Name_key, Big::Type, Big::Grade, Big::Rate};
  return {Small::Name_key, Small::Type1, Small::Grade, Small::rate};
}

// A box may hold runes in three slots, each with the same columns.
constexpr int runeSlots = 3;
constexpr Column ofSlot(boxTemplate_ first, int slot) {
  return first + slot * (int(boxTemplate_::isBigRune2) - int(boxTemplate_::isBigRune1));
}

// What those of a colour on the current page add to special skills, in hundredths of a percent.
int64_t runesForSkills(const Account& account, const Content& content, int colour);
int64_t runePower(const Account& account, const Content& content);  // what the current page adds to the combat power

// Runes that turn into better ones, or into fusion stones.
void fuse(Request& request);
void fuseAll(Request& request);
void rankUp(Request& request);  // big ones
void rankUpAll(Request& request);
void enhance(Request& request);  // a big one, with another
void breakDown(Request& request);

}  // namespace server
