// A running battle as texts, for a player who comes back into it: who stayed writes them, the server hands them on. Each is
// written and read by one file, from the same records. "Own" is the writer's own; for its opponent that is the other side.
#pragma once
#include "engine/geometry.h"

namespace snapshot {

struct Shades {  // of a colour, from 0 to 1
  float red = 0, green = 0, blue = 0;

  Shades() = default;
  Shades(Color color) : red(color.r / 255.f), green(color.g / 255.f), blue(color.b / 255.f) {}
  Color color() const {
    const auto whole = [](float share) { return uint8_t(std::clamp(share, 0.f, 1.f) * 255 + 0.5f); };
    return {whole(red), whole(green), whole(blue)};
  }
  auto fields() { return std::tie(red, green, blue); }
};

std::string battle(bool whole);  // else the boards and the stage alone
std::string boards();            // both, the own one first
std::string monsters();          // of both fields; those that are still coming come now
std::string ground();            // what dice have laid
std::string stageText();         // stages, clocks and counters

}  // namespace snapshot
