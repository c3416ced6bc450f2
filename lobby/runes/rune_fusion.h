// The bench where players make better runes: small ones are fused, big ones are ranked up or enhanced. It takes the place of
// the rune page. Runes used as material are lost.
#pragma once
#include "runes.h"

namespace ProcessButton {

enum class Bench { closed, fuse, rankUp, enhance };

void ShowRuneCompose();
void InitRuneCompose();  // takes all runes off the bench
void resetFusion();      // resets the bench when the rune screen opens
Bench currentBench();

std::vector<Rune> fusibleRunes(int colour);  // spare runes that the open bench can use
int fusibleCopies(const Rune& rune);         // spare copies that aren't on the bench yet

bool isWorthwhile(Bench bench, int colour);  // true if there are many spare runes of one grade
bool isFusionWorthwhile();                   // the same for all colours, small and big

}  // namespace ProcessButton
