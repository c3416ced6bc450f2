// What players may call themselves: the game says what is wrong while they type, the server has the last word.
#pragma once

namespace wire {

enum class NameFault { none, length, character };

constexpr size_t widestName = 16;
size_t nameWidth(std::string_view text);   // letters of the Latin alphabet and digits count once, all others twice
NameFault faultOf(std::string_view name);  // from 2 characters on: Latin and Korean letters, digits, and a few signs

}  // namespace wire
