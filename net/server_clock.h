// The server's date: every countdown goes by it.
#pragma once
#include "engine/state.h"

namespace GameManager {

inline PerLogin<int> DiffTime;  // seconds that the server's clock is ahead
int64_t GetDatetimeNow();

}  // namespace GameManager
