// A running battle as text, for a player who comes back into it. The other player's game writes it, and the server passes it
// on. Each part is written and read in one file, with the same records. "Own" always means the writer's side.
#pragma once
#include "engine/geometry.h"

namespace snapshot {

struct FloatColor {  // a colour, with values from 0 to 1
  float red = 0, green = 0, blue = 0;

  FloatColor() = default;
  FloatColor(Color color) : red(color.r / 255.f), green(color.g / 255.f), blue(color.b / 255.f) {}
  Color color() const {
    const auto whole = [](float share) { return uint8_t(std::clamp(share, 0.f, 1.f) * 255 + 0.5f); };
    return {whole(red), whole(green), whole(blue)};
  }
  auto fields() { return std::tie(red, green, blue); }
};

std::string battle(bool whole);  // false: only the boards and the stage
std::string boards();            // both, the own one first
std::string monsters();          // of both fields; those that are still coming enter at once
std::string groundObjects();     // what dice have laid
std::string stageText();         // stages, clocks and counters

}  // namespace snapshot
