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
  std::string effect(int level = 0, std::string_view share = "{0:F2}") const;  // what it adds, as players read it
};
// By what share a big one strengthens the runes of its colour: of which stat, as in Rune::stat.
std::vector<std::pair<int, float>> buffsOf(const RuneKind& big, int level);
void drawRune(Node tile, const RuneKind& kind, int level = 0);

// Of small runes the player has a number of each kind, of big ones each by itself.
struct Rune {
  int key = 0;  // the row of its kind, or a big one's own key; 0: none
  bool isBig = false;

  bool operator==(const Rune&) const = default;
  explicit operator bool() const { return key != 0; }
  int row() const;  // of its kind; 0: the data have none
  RuneKind kind() const { return {row(), isBig}; }
  int colour() const { return kind().colour(); }
  int grade() const { return kind().grade(); }
  int stat() const;      // of small ones: 0 attack, 1 critical hits, 2 speed
  int strength() const;  // among those of its colour: only the order counts
  int level() const;     // of big ones
  bool isLocked() const;
  std::string name() const { return kind().name(); }
  std::string effect() const { return kind().effect(level()); }
};

using RuneGroup = std::array<Rune, runePlaces>;
RuneGroup runesOn(int page, int colour);
int currentRunePage();
int ownedCopies(const Rune& rune);
int copiesOn(int page, const Rune& rune);
int freeCopies(const Rune& rune);                              // that don't stand on the current page
std::vector<Rune> freeRunes(int colour);                       // big ones first, the best of each before the others
int spareCopies(const Rune& rune);                             // that no page needs, unless they are locked
std::vector<Rune> spareRunes(int colour, bool isBig = false);  // the weakest first
bool isImprovement(const Rune& rune);                          // on the current page
bool isOutclassed(const Rune& rune);                           // there: all its places hold better ones

void drawRune(Node tile, const Rune& rune, int count = 0);  // with its number, unless it is 0

// Asks the server for that, with what it takes. The answer begins with the same number.
using wire::RuneAct;
void askForRunes(RuneAct act, std::initializer_list<TextValue> values);

}  // namespace ProcessButton
