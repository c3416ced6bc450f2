// Goods that the player has won burst out where they were won and fly to their counters in the lobby, which count up then.
// They wait until nothing covers them.
#pragma once
#include "engine/node.h"
#include "wire/account.h"

namespace ProcessButton {

using wire::goodsType;

// From a place of the world; to a target instead of their counter, for what has none. False: there is nowhere to fly.
bool PlayRewardGainEffect(goodsType rewardtype, int count, Vec2 vSpawnPosition, Node target = {});
bool goodsFly();

}  // namespace ProcessButton
