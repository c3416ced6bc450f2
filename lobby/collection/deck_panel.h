// The five dice of the current deck, on the lobby page and on the dice page, with the three pages of the deck; and how a
// die is put into it.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

void CurrentMainDeckUpdate(Node page);  // draws the deck on one of these pages

// On the dice page: the places of the deck wait for a tap, which puts that die there.
void choicedice_collect_usedice(int key);
void endDeckEditing();

bool isDiceLesson();               // new players learn it with the die that their first box held
constexpr int dieOfTheLesson = 6;  // its key

}  // namespace ProcessButton
