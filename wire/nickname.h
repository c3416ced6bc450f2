// The rules for players' names. The game checks them while the player types, and the server checks them again.
#pragma once

namespace wire {

enum class NameFault { none, length, character };

constexpr size_t maxNameWidth = 16;
size_t nameWidth(std::string_view text);   // Latin letters, digits and ASCII signs count 1, all others 2
NameFault faultOf(std::string_view name);  // allows 2 or more Latin or Korean letters, digits and a few signs

}  // namespace wire
