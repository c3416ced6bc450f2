// Leads a new player through the game, one step at a time: a small box tells what to do, and a finger where.
#pragma once
#include "engine/node.h"
#include "wire/account.h"

namespace ProcessButton {

void ShowGuideQuest();
void GuidQuestDestroy();    // the box and the finger go
void announceGuideQuest();  // that its task is done

// From the window that lists a quest to where it can be done. Some ask for a kind of die.
void leadTo(wire::DailyQuestIndex_ quest, int die);

}  // namespace ProcessButton
