// The glow of dice of high classes, and of awakened dice.
#pragma once
#include "engine/node.h"

namespace GameManager {

void DiceFXOn(Node picture, int grade, int diceClass);  // shows the right one of the glows below the picture

bool isShimmering(int kind);  // true for jokers and stars, whose pictures show "CrimyFX"

}  // namespace GameManager
