// Music, effects and voices by number: 1 to 29 music, 32 the click, 30 to 199 effects, 200 to 999 voices, 1000 to 1999
// the second set of voices.
#pragma once
#include "core/sound_type.h"

namespace SoundManager {

void Play(SoundType type);  // on the sources of its range; numbers without a sound are silent
inline void Play(int number) { Play(SoundType(number)); }
void Play(SoundType type, float delay);                      // after so much game time
void PlayDoubleVoice(SoundType type);                        // a voice that may overlap itself
void PlaySoundStartPoint(SoundType type, float startPoint);  // an effect from a second on
void BGMFadeInOutSoundChange(SoundType type, float speed = 0.1f);
void StopBGM();
SoundType lobbySound();  // the season's
void SetLobbySound();
void SetVolue_BGM(float volume);
void SetVolue_FX(float volume);
void ClearAudioClipPool();

// Sounds that are there before any download: "Defalut/Sound/BGM_Title".
void PlayResourcesLoad(std::string_view path, float volume);
void PlayResourcesMusic(std::string_view path);

// What is heard now: the names of the clips.
std::vector<std::string> playing();

}  // namespace SoundManager
