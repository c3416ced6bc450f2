// The server's clock, which all countdowns use.
#pragma once
#include "engine/state.h"

namespace GameManager {

inline PerLogin<int> DiffTime;  // how many seconds the server's clock is ahead of the device's
int64_t GetDatetimeNow();

}  // namespace GameManager
