// Shows goods that the player has gained: icons burst out and fly to their counters in the lobby, which then count up. While
// a window covers the counters, the icons fly to the purse (purse.h) or wait.
#pragma once
#include "engine/node.h"
#include "wire/account.h"

namespace ProcessButton {

using wire::goodsType;

// Starts at a position in world units. `target` is for goods without a counter. Returns false if there is nowhere to fly.
bool PlayRewardGainEffect(goodsType rewardtype, int count, Vec2 vSpawnPosition, Node target = {});
bool areGoodsFlying();

}  // namespace ProcessButton
