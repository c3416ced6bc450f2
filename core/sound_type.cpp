#include "sound_type.h"

SoundType soundNamed(std::string_view name) {
  static const std::unordered_map<std::string_view, SoundType> sounds = {
#define SOUND(name, number) {#name, SoundType::name},
#include "sound_types.def"
#undef SOUND
  };
  const auto sound = sounds.find(name);
  return sound == sounds.end() ? SoundType::None : sound->second;
}
