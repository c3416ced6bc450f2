// All that the season's pass adds to the trophy road: boxes count by what is in them.
#pragma once
#include "engine/node.h"

namespace ProcessButton {
void SettingGoodsInfoInBox(Node grid);
}
