// The list of everything that an opening has brought.
#pragma once
#include "ui/windows.h"
#include "wire/goods.h"

namespace ProcessButton {

inline Window DiceAllOpenObj{Lasts::screen};

// box: offered again in the list, if the store's page is open; 0: none.
void showSummary(const std::vector<wire::Goods>& won, int box = 0, Action onClosed = {});

bool skipsBoxes();  // true if the player has turned off bursting boxes in that list

}  // namespace ProcessButton
