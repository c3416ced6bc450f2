// VIP levels come with what is bought for money: where nothing is sold for it there are none.
#pragma once
#include "game_data.h"

namespace GameDataManager {
inline bool hasVipLevels() { return !cell(vip_::Index, 1).empty(); }
}  // namespace GameDataManager
