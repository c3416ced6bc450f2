// All that an opening brought, in the order in which it came.
#pragma once
#include "ui/windows.h"
#include "wire/goods.h"

namespace ProcessButton {

inline Window DiceAllOpenObj{Lasts::screen};

// After a box of the store's page, that box is offered again.
void showSummary(const std::vector<wire::Goods>& won, int box = 0, Action closed = {});

bool skipsBoxes();  // the player has chosen there not to see boxes burst

}  // namespace ProcessButton
