// The player's runes and the three pages on which they are equipped. A page has six places for each colour: a big rune,
// then five small ones. Colours: 0 red, 1 yellow, 2 blue.
#pragma once
#include "engine/format.h"
#include "engine/node.h"
#include "wire/runes.h"

namespace ProcessButton {

constexpr int runeColours = 3, runePlaces = 6;
std::string nameOfColour(int colour, bool isBig = false);  // "Red rune"

struct RuneKind {
  int row = 0;  // of its table; 0: none
  bool isBig = false;

  bool operator==(const RuneKind&) const = default;
  explicit operator bool() const { return row > 0; }
  int colour() const;
  int grade() const;  // from 0
  std::string name() const;
  std::string effect(int level = 0, std::string_view share = "{0:F2}") const;  // the description that players read
};
// Returns how a big rune strengthens the runes of its colour: pairs of a stat (see Rune::stat) and the share added to it.
std::vector<std::pair<int, float>> buffsOf(const RuneKind& big, int level);
void drawRune(Node tile, const RuneKind& kind, int level = 0);

// A small rune represents all its copies; each big rune has a key and a level of its own.
struct Rune {
  int key = 0;  // small: the row of its kind; big: its own key; 0: none
  bool isBig = false;

  bool operator==(const Rune&) const = default;
  explicit operator bool() const { return key != 0; }
  int row() const;  // row of its kind; 0 if the tables don't have it
  RuneKind kind() const { return {row(), isBig}; }
  int colour() const { return kind().colour(); }
  int grade() const { return kind().grade(); }
  int stat() const;      // small runes only: 0 attack, 1 critical hits, 2 speed
  int strength() const;  // only for comparing runes of the same colour and size
  int level() const;     // 0 for small runes
  bool isLocked() const;
  std::string name() const { return kind().name(); }
  std::string effect() const { return kind().effect(level()); }
};

using RuneGroup = std::array<Rune, runePlaces>;
RuneGroup runesOn(int page, int colour);
int currentRunePage();
int ownedCopies(const Rune& rune);
int copiesOn(int page, const Rune& rune);
int freeCopies(const Rune& rune);                              // copies that aren't on the current page
std::vector<Rune> freeRunes(int colour);                       // big ones first, then small ones; each best first
int spareCopies(const Rune& rune);                             // copies that no page uses; 0 if the rune is locked
std::vector<Rune> spareRunes(int colour, bool isBig = false);  // weakest first
bool isImprovement(const Rune& rune);  // true if the current page has a free place or a weaker rune for it
bool isOutclassed(const Rune& rune);   // true if the current page has better runes in all its places

void drawRune(Node tile, const Rune& rune, int count = 0);  // shows the number of copies unless it's 0

// Sends an action and its values to the server. The reply repeats the action.
using wire::RuneAct;
void sendRuneAct(RuneAct act, std::initializer_list<TextValue> values);

}  // namespace ProcessButton
