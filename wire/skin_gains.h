// What skins gain with their levels, written as "10*5#20*8": 5 a level up to 10, then 8.
#pragma once

namespace wire {

int gainsUpTo(int level, std::string_view gains);  // from level 1 on
int gainAt(int level, std::string_view gains);     // with that step alone

}  // namespace wire
