// The rewards and prices of battles. The game shows them, the server decides them.
#pragma once

#include "tables.h"

namespace wire {

// Returns the keys that co-op pays for a number of stages. `ends` lists the last stage of each band, `rates` its keys per
// stage. Stages beyond the last band pay the last rate.
int64_t coopKeys(int64_t stages, std::string_view ends, std::string_view rates);

// A live battle that ends before this stage pays nothing and costs no ticket. Otherwise, a partner who lets the first
// monsters through would cost the player a ticket. Newcomers reach about stage 15.
constexpr int minPaidStage = 5;

// Returns the keys for a battle that counts 1 + extraUses times. With the co-op pass, extra uses beyond `pass` pay half.
double keysForUses(int64_t keys, int64_t extraUses, int64_t pass);

// Returns the SP that it costs to power up a kind of dice from this level to the next: 100, 200, 400, 700.
constexpr int powerUpPrice(int level) { return 100 * (1 + level * (level - 1) / 2); }
constexpr int maxPowerLevel = 5;

int64_t addedByBuff(const Tables& tables, goodsType buff, int64_t amount);

}  // namespace wire
