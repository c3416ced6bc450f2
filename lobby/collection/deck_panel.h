// The player's deck on the lobby page and the dice page: three pages of five dice each. On the dice page, the player can put
// other dice into it.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

void CurrentMainDeckUpdate(Node page);  // draws the deck on one of these pages

// Starts a change of the deck on the dice page: the next tap on one of its places puts this die there.
void choicedice_collect_usedice(int key);
void endDeckEditing();

bool isDiceLesson();          // true while a new player learns this with the die from the first box
constexpr int lessonDie = 6;  // that die's key

}  // namespace ProcessButton
