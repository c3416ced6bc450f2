// What the idle battle earns while nobody looks.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

void ShowIdleMonsterRewardEffect(Node monster);   // coins fly from it to the pile

}  // namespace ProcessButton
