// Hidden heroes that can fight without limit for some time: the row of each hero's condition, and the end time. Accounts
// store them as "3#202601311200", joined by *.
#pragma once

namespace wire {

using FreeHeroes = std::map<int, int64_t>;
FreeHeroes readFreeHeroes(std::string_view list);
std::string writeFreeHeroes(const FreeHeroes& heroes);

}  // namespace wire
