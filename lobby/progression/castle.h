// The castle and the great hall: what their levels add to battles.
#pragma once

namespace ProcessButton {

// Wave * 10 + kind of buff (playerinfo::castleBuff) -> its sum, for a castle type at a level.
std::map<int, int> getCastleBuff(std::string_view castle, int level);

}  // namespace ProcessButton
