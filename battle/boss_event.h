// The event in which all players hunt certain monsters.
#pragma once

namespace ProcessButton {

void CheckEventMonster(std::string_view monsterID);  // reports a kill that counts

}  // namespace ProcessButton
