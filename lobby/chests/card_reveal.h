// The entrance of a won card, "DiceChest/DiceChestOpen", in the light of the scene "DiceChest/Box_FX_a01".
#pragma once
#include "engine/node.h"
#include "engine/routine.h"
#include "wire/goods.h"

namespace ProcessButton {

// It turns and tells of itself; a legendary one comes out of the dark.
Routine reveal(Node scene, Node card, wire::Goods won);

}  // namespace ProcessButton
