// The player's runes, and the three pages on which they are equipped. A page has three colours, each with a big rune and
// five small ones.
#pragma once

#include "request.h"

namespace server {

constexpr int runePages = 3, runeColours = 3, runePlaces = 6;
struct RunePlace {
  int page, colour, place;  // place 0: the big rune
};

int currentRunePage(const Account& account);
std::string runeAt(const Account& account, const RunePlace& at);  // "0": none
std::string runesOf(const Account& account, int colour);          // the runes of one colour on the current page
void putRune(Account& account, const RunePlace& at, std::string_view rune);
int64_t copiesOn(const Account& account, int page, int colour, std::string_view rune);

// Returns what the runes of a colour on the current page add to special skills, in hundredths of a percent.
float runesForSkills(const Account& account, const Content& content, int colour);
int64_t runePower(const Account& account, const Content& content);  // what the current page adds to the combat power

// These turn runes into better ones or into fusion stones.
void fuse(Request& request);
void fuseAll(Request& request);
void rankUp(Request& request);  // big runes
void rankUpAll(Request& request);
void enhance(Request& request);  // a big rune, which uses up another one
void breakDown(Request& request);

}  // namespace server
