// Runes are made into better ones, in the place of the rune page: small ones are fused, big ones rank up or are enhanced.
// What lies on the bench is used up.
#pragma once
#include "runes.h"

namespace ProcessButton {

enum class Bench { closed, fuse, rankUp, enhance };

void ShowRuneCompose();
void InitRuneCompose();  // empties its places
void forgetFusion();     // the screen opens anew
Bench openBench();

std::vector<Rune> fusibleRunes(int colour);  // there
int fusibleCopies(const Rune& rune);         // and not chosen already

bool isWorthwhile(Bench bench, int colour);  // are there many of one grade?
bool isFusionWorthwhile();                   // of any colour and size

}  // namespace ProcessButton
