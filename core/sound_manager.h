// Plays music, effects and voices. core/sound_type.h lists their numbers.
#pragma once
#include "core/sound_type.h"

namespace SoundManager {

void Play(SoundType type);  // does nothing if the number has no sound
inline void Play(int number) { Play(SoundType(number)); }
void Play(SoundType type, float delay);                      // delay: seconds of game time
void PlayDoubleVoice(SoundType type);                        // plays a voice even if the same one is already playing
void PlaySoundStartPoint(SoundType type, float startPoint);  // plays an effect; startPoint: seconds to skip
// Fades the current music out, then the new music in. The volume changes by `speed` every 0.1 s.
void BGMFadeInOutSoundChange(SoundType type, float speed = 0.1f);
void StopBGM();
SoundType lobbySound();  // the lobby's music in the current season
void SetLobbySound();
void SetVolue_BGM(float volume);
void SetVolue_FX(float volume);
void ClearAudioClipPool();

// These play sounds that come with the program, so they work before any download: "Defalut/Sound/BGM_Title".
void PlayResourcesLoad(std::string_view path, float volume);
void playBuiltInMusic(std::string_view path);

// Returns the names of the clips that are playing.
std::vector<std::string> playing();

}  // namespace SoundManager
