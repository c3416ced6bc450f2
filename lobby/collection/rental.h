// Rented dice leave after a time.
#pragma once
#include "dice_cards.h"

namespace GameManager {

void showRental(Node label, int key);  // counts down there, as long as both exist

}  // namespace GameManager
