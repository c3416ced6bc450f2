// The window that lists the player's friends, and the one for inviting them into a room.
#pragma once
#include "core/friends.h"
#include "ui/windows.h"

namespace ProcessButton {

inline Window SocietyObj{Lasts::page};  // the open list
void OpenSociety();
void updateFriendNames(std::string_view people);  // id#class#name, joined by *
// Friends who are free come first, then busy ones, then those who are offline.
std::vector<std::pair<std::string, GameManager::Friend>> sortedFriends();

}  // namespace ProcessButton
