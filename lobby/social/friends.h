// The window that lists the player's friends, and whom to invite into a room.
#pragma once
#include "core/friends.h"
#include "ui/windows.h"

namespace ProcessButton {

inline Window SocietyObj{Lasts::page};  // the open list
void OpenSociety();
void learnNames(std::string_view people);  // id#class#name, joined by *
// Whoever is free first, then the busy, then the absent.
std::vector<std::pair<std::string, GameManager::Friend>> friendsInOrder();

}  // namespace ProcessButton
