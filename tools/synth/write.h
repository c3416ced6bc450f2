#pragma once
#include "mix.h"

namespace synth {

// Writes music as Ogg Vorbis, since it is long, and sounds as WAV, since they must start at once.
void write(const Audio& audio, const std::filesystem::path& pathWithoutEnding);

}  // namespace synth
