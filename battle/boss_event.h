// The event in which all players hunt certain monsters.
#pragma once
#include "engine/state.h"
#include "wire/goods.h"

namespace ProcessButton {

struct BossEvent {
  int64_t end = 0;
  std::string picture;
  std::vector<int> monsters;
  struct Goal {
    int kills = 0;
    wire::Goods reward;  // without both there is no goal
  };
  std::array<Goal, 3> goals;
};
inline PerLogin<std::string> BossEventInfo;  // as the server writes it
std::optional<BossEvent> bossEvent();        // none: it doesn't run

void CheckEventMonster(int monster);  // reports a kill that counts

}  // namespace ProcessButton
