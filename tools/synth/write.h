#pragma once
#include "mix.h"

namespace synth {

void write(const Audio& audio, const std::filesystem::path& path);  // as Ogg Vorbis

}  // namespace synth
