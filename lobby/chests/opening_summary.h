// All that an opening brought, the best first.
#pragma once
#include "ui/windows.h"
#include "wire/goods.h"

namespace ProcessButton {

inline Window DiceAllOpenObj{Until::screen};

// On the store's page it offers the box once more.
void showSummary(const std::vector<wire::Goods>& won, int box = 0);

}  // namespace ProcessButton
