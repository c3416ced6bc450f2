// Lists everything that the season pass adds to the trophy road. Boxes are counted by their contents.
#pragma once
#include "engine/node.h"

namespace ProcessButton {
void SettingGoodsInfoInBox(Node grid);
}
