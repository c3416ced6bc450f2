// All that an opening brought, the best first.
#pragma once
#include "ui/windows.h"
#include "wire/goods.h"

namespace ProcessButton {

inline Window DiceAllOpenObj{Until::screen};

void showSummary(const std::vector<wire::Goods>& won, bool ofBox, Action closed);

}  // namespace ProcessButton
