// Puts a piece's tracks into one room and brings it to its loudness.
#pragma once
#include "recipe.h"

namespace synth {

struct Audio {
  int channels = 1;
  std::vector<float> samples;  // from -1 to 1, left and right in turn
};

Audio mix(const Piece& piece);

// How loud people hear it, in dB below full scale: the whole of music, the loudest fifth of a second of a
// sound past its lead.
float loudness(const Piece& piece, const Audio& audio);

constexpr float musicLoudness = -21, soundLoudness = -17;

}  // namespace synth
