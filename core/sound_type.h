// The numbers by which the game plays its music, effects and voices.
#pragma once

enum class SoundType {
  None,
#define SOUND(name, number) name = number,
#include "sound_types.def"
#undef SOUND
};

SoundType soundNamed(std::string_view name);   // None if there is no such sound
