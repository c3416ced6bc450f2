// The player's friends and what each of them is doing now, the window that lists them, and whom to invite into a room.
#pragma once
#include "core/fields.h"
#include "engine/state.h"
#include "ui/windows.h"

namespace GameManager {

struct Friend {
  static constexpr int away = -1, free = 0;  // others: 1 in a duel, 2 in co-op, 3 getting ready
  int state = away, grade = 0;
  std::string name;  // empty: the server hasn't told it yet
};
inline PerLogin<OrderedMap<std::string, Friend>> friendDict;  // by id

}  // namespace GameManager

namespace ProcessButton {

inline Window SocietyObj{Until::page};  // the open list
void OpenSociety();
void learnNames(std::string_view people);  // id#class#name, joined by *
std::vector<std::pair<std::string, GameManager::Friend>>
friendsInOrder();  // whoever is free first, then the busy, then the absent

}  // namespace ProcessButton
