// The animation that reveals a won card, "DiceChest/DiceChestOpen", in the scene "DiceChest/Box_FX_a01".
#pragma once
#include "engine/node.h"
#include "engine/routine.h"
#include "wire/goods.h"

namespace ProcessButton {

// Turns the card over and shows its details. A legendary card comes out of the dark.
Routine reveal(Node scene, Node card, wire::Goods won);

}  // namespace ProcessButton
