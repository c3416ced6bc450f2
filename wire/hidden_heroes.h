// Hidden heroes that fight without limit until a time, by their condition. Accounts list them as "3#202601311200", joined
// by *.
#pragma once

namespace wire {

using FreeHeroes = std::map<int, int64_t>;
FreeHeroes readFreeHeroes(std::string_view list);
std::string writeFreeHeroes(const FreeHeroes& heroes);

}  // namespace wire
