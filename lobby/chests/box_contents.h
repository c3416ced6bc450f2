// What a box can hold.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

void showBoxContents(Node window, int box);  // as tiles of a window with "chest", "TitleText", "CardObject/Grid"
void openBoxContents(int box);               // a window that only shows them: what a tap on a box opens wherever one is seen

}  // namespace ProcessButton
