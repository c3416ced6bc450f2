// What a box can hold.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

// As tiles of a window with "chest", "TitleText", "CardObject/Grid"; cards from common to legendary or the other way round.
void showBoxContents(Node window, int box, bool bestFirst = false);
void openBoxContents(int box);  // a window that only shows them: what a tap on a box opens wherever one is seen

}  // namespace ProcessButton
