// What a box can hold, as tiles below the "CardObject/Grid" of a window that has a "chest" and a "TitleText".
#pragma once
#include "engine/node.h"

namespace ProcessButton {
void showBoxContents(Node window, int box);
}
