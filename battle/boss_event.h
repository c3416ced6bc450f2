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
    wire::Goods reward;  // unused goals have no kills and no reward
  };
  std::array<Goal, 3> goals;
};
inline PerLogin<std::string> BossEventInfo;  // as the server writes it
std::optional<BossEvent> bossEvent();        // none while no event is running

void CheckEventMonster(int monster);  // reports a kill that counts

}  // namespace ProcessButton
