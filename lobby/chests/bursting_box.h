// The animation of a box that falls, shakes and bursts, in the scene "DiceChest/Box_FX_a01".
#pragma once
#include "engine/node.h"
#include "engine/routine.h"
#include "wire/goods.h"

namespace ProcessButton {

Routine openBox(Node scene, wire::Goods boxes, Color light);  // light: the colour of the best prize

}  // namespace ProcessButton
