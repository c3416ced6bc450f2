// A running battle as texts, for a player who comes back into it: who stayed writes them, the server hands them on. Each is
// written and read by one file, from the same records. "Own" is the writer's own; for its opponent that is the other side.
#pragma once

namespace snapshot {

std::string battle(bool whole);  // else the boards and the stage alone
std::string boards();            // both, the own one first
std::string monsters();          // of both fields; those that are still coming come now
std::string ground();            // what dice have laid
std::string stageText();         // stages, clocks and counters

}  // namespace snapshot
