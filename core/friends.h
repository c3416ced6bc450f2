// The player's friends and what they are doing now.
#pragma once
#include "engine/state.h"
#include "fields.h"

namespace GameManager {

struct Friend {
  static constexpr int away = -1, free = 0, inWar = 4;  // other states: 1 in a duel, 2 in co-op, 3 getting ready
  int state = away, grade = 0;
  std::string name;  // empty until the server sends it
};
inline PerLogin<OrderedMap<std::string, Friend>> friendDict;  // by id

}  // namespace GameManager
