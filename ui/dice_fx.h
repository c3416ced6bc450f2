// The glow of dice by class, and of awakened ones.
#pragma once
#include "engine/node.h"

namespace GameManager {

void DiceFXOn(Node picture, int grade, int diceClass);  // the "ClassFX(Clone)" and "AwakeFX(Clone)" below it

bool isShimmering(int kind);  // the jokers and the stars among the dice: "CrimyFX"

}  // namespace GameManager
