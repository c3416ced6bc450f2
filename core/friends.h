// The player's friends, and what each of them is doing now.
#pragma once
#include "engine/state.h"
#include "fields.h"

namespace GameManager {

struct Friend {
  static constexpr int away = -1, free = 0, inWar = 4;  // others: 1 in a duel, 2 in co-op, 3 getting ready
  int state = away, grade = 0;
  std::string name;  // empty: the server hasn't told it yet
};
inline PerLogin<OrderedMap<std::string, Friend>> friendDict;  // by id

}  // namespace GameManager
