// What players gain and pay.
#pragma once

#include "request.h"

namespace server {

using wire::goodsType;

// Gives goods and returns them as the game shows them: entries type*value*count joined by "&". The value is
// an amount, or the number of a die, rune or skin; a box is opened at once.
std::string give(Request& request, goodsType type, int64_t value, int64_t count = 1);
std::string giveAll(Request& request, std::string_view list, char between,
                    char inside);  // type, value, type, value

// Takes goods or refuses the request, with what the game shows then.
void pay(Request& request, goodsType type, int64_t amount);

// One of the rows that fit, by the weights in a column (none: all alike); 0 when there is none.
int drawRow(Request& request, const std::string& table, const std::string& weight, const std::function<bool(int row)>& fits);

}  // namespace server
