// What battles pay and cost: the game shows it, the server decides it.
#pragma once

#include "tables.h"

namespace wire {

// Keys for so many stages of co-op. Each band of stages, up to its end, pays its own number a stage; what lies beyond the
// last band pays as that does.
int64_t coopKeys(int64_t stages, std::string_view ends, std::string_view rates);

// A live battle that ends before this stage pays nothing and takes no ticket: a partner who lets the first monsters through
// would else cost one. Newcomers get some fifteen stages far.
constexpr int leastStage = 5;

// A battle that counts several times. With the co-op pass, uses beyond it pay half.
double keysForUses(int64_t keys, int64_t extraUses, int64_t pass);

// For a kind of dice to rise above this level: 100, 200, 400, 700.
constexpr int powerUpPrice(int level) { return 100 * (1 + level * (level - 1) / 2); }
constexpr int highestPower = 5;

int64_t addedByBuff(const Tables& tables, goodsType buff, int64_t amount);

}  // namespace wire
