// Three to eight runes of one colour and grade become one of the next grade, if luck allows. It takes the place of the
// rune page on the screen of runes.
#pragma once
#include "net/answers.h"
#include "runes.h"

namespace ProcessButton {

void ShowRuneCompose();
void InitRuneCompose();  // empties its places
void forgetFusion();     // the screen opens anew
bool isFusing();

std::vector<Rune> fusibleRunes(int colour);
bool isFusionWorthwhile();                           // are there many of one colour and grade?
int fusibleCopies(const Rune& rune);                 // neither on a page nor chosen already
void runeComposed(const GameManager::Reply& reply);  // shows what has come of it

}  // namespace ProcessButton
