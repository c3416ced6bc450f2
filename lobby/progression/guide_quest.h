// Leads a new player through the game, one step at a time: a small box tells what to do, and a finger where.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

void ShowGuideQuest();
void GuidQuestDestroy();    // the box and the finger go
void announceGuideQuest();  // that its task is done

}  // namespace ProcessButton
