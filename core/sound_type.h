// The numbers by which the game plays its sounds: 1 to 29 music, 32 the click, 30 to 199 effects, 200 to 999 voices,
// 1000 to 1999 the second set of voices.
#pragma once

enum class SoundType {
  None,
#define SOUND(name, number) name = number,
#include "sound_types.def"
#undef SOUND
};

SoundType soundNamed(std::string_view name);  // None if there is no such sound
