// What co-op pays: the game shows it during the battle, the server decides it.
#pragma once

namespace wire {

// Keys for so many stages. Each band of stages, up to its end, pays its own number a stage; what lies beyond the last band
// pays as that does.
int64_t coopKeys(int64_t stages, std::string_view ends, std::string_view rates);

}  // namespace wire
