// The numbers of the game's sounds: 1 to 29 music, 30 to 199 effects (32: the click), 200 to 999 voices, 1000 to 1999 a
// second set of voices.
#pragma once

enum class SoundType {
  None,
#define SOUND(name, number) name = number,
#include "sound_types.def"
#undef SOUND
};

SoundType soundNamed(std::string_view name);  // None if there is no such sound
