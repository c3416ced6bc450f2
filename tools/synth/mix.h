// Mixes a piece's tracks, adds echo and reverb, and sets its loudness.
#pragma once
#include "recipe.h"

namespace synth {

struct Audio {
  int channels = 1;
  std::vector<float> samples;  // from -1 to 1; left and right alternate
};

Audio mix(const Piece& piece);

// How loud people hear it, in dB relative to full scale. For music, this is the average; for a sound, its loudest fifth of a
// second after its lead.
float loudness(const Piece& piece, const Audio& audio);

constexpr float musicLoudness = -21, soundLoudness = -17;

}  // namespace synth
