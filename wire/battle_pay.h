// What battles pay: the game shows it, the server decides it.
#pragma once

#include "tables.h"

namespace wire {

// Keys for so many stages of co-op. Each band of stages, up to its end, pays its own number a stage; what lies beyond the
// last band pays as that does.
int64_t coopKeys(int64_t stages, std::string_view ends, std::string_view rates);

// A battle that counts several times. With the co-op pass, uses beyond it pay half.
double keysForUses(int64_t keys, int64_t extraUses, int64_t pass);

int64_t addedByBuff(const Tables& tables, goodsType buff, int64_t amount);

}  // namespace wire
