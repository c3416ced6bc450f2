// Guides a new player through the game step by step: a small box says what to do, and a finger points to where.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

void ShowGuideQuest();
void GuidQuestDestroy();    // removes the box and the finger
void announceGuideQuest();  // opens the box if the quest has just been completed

}  // namespace ProcessButton
