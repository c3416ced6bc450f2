// Players get VIP levels by paying money. If nothing is sold for money, the tables have no VIP levels.
#pragma once
#include "game_data.h"

namespace GameDataManager {
inline bool hasVipLevels() { return !cell(vip_::Index, 1).empty(); }
}  // namespace GameDataManager
