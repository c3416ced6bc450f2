// Leads a new player through the game, one step at a time: a small box tells what to do, and a finger where.
#pragma once

namespace ProcessButton {

void ShowGuideQuest();

}  // namespace ProcessButton
