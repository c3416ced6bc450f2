// Rented dice, which the player has only for some time.
#pragma once
#include "dice_cards.h"

namespace GameManager {

void showRental(Node label, int key);  // shows the time left, which counts down

}  // namespace GameManager
