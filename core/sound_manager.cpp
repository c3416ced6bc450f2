#include "sound_manager.h"

#include "engine/audio.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/loop.h"
#include "engine/preferences.h"
#include "engine/random.h"
#include "engine/state.h"
#include "game_data.h"
#include "music_pause.h"
#include "resources.h"

namespace SoundManager {
namespace {

using audio::Source;
using ClipRef = std::shared_ptr<const audio::Clip>;
using Sources = std::array<Source, 30>;

constexpr int64_t fadeStep = 6000;  // 0.1 s, in thousandths of a tick

struct Fade {
  ClipRef next;  // starts when the current music has faded out; none while the music fades in
  float speed;
  int64_t left = 0;
};

struct Delayed {
  SoundType type;
  int64_t left;
};

struct State {
  Source music, click;
  Sources effects, voices;
  float musicVolume = preferences::getFloat("BGM_Sound_Volume", 1),
        effectVolume = preferences::getFloat("FX_Sound_Volume", 1);
  std::map<std::string, ClipRef> clips;            // null for those that can't be loaded
  std::unordered_map<int, std::vector<int>> rows;  // the rows of the sound table by SoundType
  std::optional<Fade> fade;
  std::vector<Delayed> delayed;

  State() {
    music.setLoop(true);
    music.setVolume(musicVolume);
  }
};
PerRun<std::unique_ptr<State>> stored;

State& state() {
  if (!*stored) *stored = std::make_unique<State>();
  return **stored;
}

ClipRef loadClip(const std::string& key, const std::function<std::optional<std::string>()>& load) {
  auto& clips = state().clips;
  if (const auto known = clips.find(key); known != clips.end()) return known->second;
  ClipRef clip;
  try {
    if (auto file = load()) clip = std::make_shared<audio::Clip>(key.substr(key.rfind('/') + 1), std::move(*file));
    else logs::errorOnce("there is no sound " + key);
  } catch (const std::exception& error) {
    logs::errorOnce(error.what());
  }
  return clips[key] = clip;
}

ClipRef builtInClip(std::string_view path) {
  const std::string key(path);
  return loadClip(key, [&] { return files::read(files::shippedFolder() / "builtin/sounds" / (key + ".ogg")); });
}

// If a sound has more than one clip, picks one at random.
ClipRef clipFor(SoundType type) {
  using namespace GameDataManager;
  auto& rows = state().rows;
  if (rows.empty())
    for (int row = 1; row < GameDataManager::rows(Table::soundtemplate) && !cell(soundtemplate_::index, row).empty(); ++row)
      rows[number(soundtemplate_::type, row)].push_back(row);
  const auto found = rows.find(int(type));
  if (found == rows.end()) return nullptr;
  const int row = found->second[size_t(visualRandom.range(0, int(found->second.size())))];
  const std::string key =
      std::string(cell(soundtemplate_::folder, row)) + "/" + std::string(cell(soundtemplate_::filename, row));
  return loadClip(key, [&] { return ResourceLoader::Load_Sound(key); });
}

bool isPlaying(const Source& source, const ClipRef& clip) {
  return source.playing() && source.clip() && source.clip()->name() == clip->name();
}

bool isPlayingAny(const Sources& sources, const ClipRef& clip) {
  return std::ranges::any_of(sources, [&](const Source& source) { return isPlaying(source, clip); });
}

Source* findIdle(Sources& sources) {
  const auto found = std::ranges::find_if_not(sources, &Source::playing);
  return found == sources.end() ? nullptr : &*found;
}

Source* findLatest(Sources& sources) { return &*std::ranges::min_element(sources, {}, &Source::position); }

void startClip(Source* source, const ClipRef& clip, float volume, float from = 0) {
  if (!source) return;
  source->setClip(clip);
  source->setVolume(volume);
  if (from < clip->length()) source->setPosition(from);
  source->play();
}

void playMusic(const ClipRef& clip) {
  State& s = state();
  if (!clip) return;
  s.fade.reset();  // also cancels the music that should have followed
  if (isPlaying(s.music, clip)) s.music.setVolume(s.musicVolume);
  else startClip(&s.music, clip, s.musicVolume);
}

void playClick() {
  Source& click = state().click;
  const ClipRef clip = click.clip() ? click.clip() : builtInClip("Defalut/Sound/SE_ButtonClick");
  if (clip) startClip(&click, clip, state().effectVolume);
}

// If all sources are busy, replaces the sound that started last. Sounds that repeat quickly, such as coins, would get too
// loud. So each copy is quieter than the one before, and a copy that starts at almost the same time isn't played.
void playEffect(const ClipRef& clip, float from = 0) {
  constexpr float minInterval = 0.1f;
  State& s = state();
  int copies = 0;
  for (const Source& source : s.effects) {
    if (!isPlaying(source, clip)) continue;
    if (std::abs(source.position() - from) < minInterval) return;
    ++copies;
  }
  Source* source = findIdle(s.effects);
  startClip(source ? source : findLatest(s.effects), clip, s.effectVolume / std::sqrt(1 + float(copies)), from);
}

// Battles have up to fifty shots per second, which would cover all other sounds. So the more sounds are playing, the quieter
// is the next shot, and there is none if all sources are busy. If the same shot has just started, the second one is silent.
void playShot(const ClipRef& clip) {
  const Sources& effects = state().effects;
  const auto others = std::ranges::count_if(effects, &Source::playing);
  const bool isDuplicate =
      std::ranges::any_of(effects, [&](const Source& source) { return isPlaying(source, clip) && source.position() == 0; });
  startClip(findIdle(state().effects), clip, isDuplicate ? 0 : state().effectVolume / std::sqrt(1 + float(others) / 3));
}

bool isShot(SoundType type) {
  using enum SoundType;
  return type >= Shot_Normal && type != SE_DirectKill && type != Battle_RuneSetting2 && type != SE_HeroGhach_CapsuleClick &&
         type != SE_HeroGhachOneGet;
}

void updateFade() {
  State& s = state();
  if ((s.fade->left -= Clock::scaledTick()) > 0) return;
  s.fade->left += fadeStep;
  const float volume = s.music.volume() + (s.fade->next ? -s.fade->speed : s.fade->speed);
  if (s.fade->next && (volume <= 0 || !s.music.playing())) {
    startClip(&s.music, std::exchange(s.fade->next, nullptr), 0);
  } else {
    s.music.setVolume(std::min(volume, s.musicVolume));
    if (!s.fade->next && volume >= s.musicVolume) s.fade.reset();
  }
}

void tick() {
  audio::update(Clock::tickSeconds);
  if (!*stored) return;
  State& s = state();
  if (s.fade) updateFade();
  std::vector<SoundType> due;
  std::erase_if(s.delayed, [&](Delayed& sound) {
    if ((sound.left -= Clock::scaledTick()) > 0) return false;
    due.push_back(sound.type);
    return true;
  });
  for (const SoundType type : due) Play(type);
}

const bool ticks = (Loop::onTickEnd(tick), GameDataManager::onLoad([] {
                      if (*stored) state().rows.clear();
                    }),
                    true);

}  // namespace

void Play(SoundType type) {
  const int number = int(type);
  if (number <= 0 || number >= int(SoundType::GirlVoice_Max)) return;
  if (type == SoundType::SE_ButtonClick) return playClick();
  const ClipRef clip = clipFor(type);
  if (!clip) return;
  if (type < SoundType::BGM_Max) playMusic(clip);
  else if (type < SoundType::SE_Max) isShot(type) ? playShot(clip) : playEffect(clip);
  else if (!isPlayingAny(state().voices, clip)) startClip(findIdle(state().voices), clip, state().effectVolume);
}

void Play(SoundType type, float delay) { state().delayed.push_back({type, std::llround(double(delay) * 60000)}); }

void PlayDoubleVoice(SoundType type) {
  if (const ClipRef clip = clipFor(type)) startClip(findIdle(state().voices), clip, state().effectVolume);
}

void PlaySoundStartPoint(SoundType type, float startPoint) {
  if (const ClipRef clip = clipFor(type)) playEffect(clip, startPoint);
}

void BGMFadeInOutSoundChange(SoundType type, float speed) {
  const ClipRef clip = type < SoundType::BGM_Max ? clipFor(type) : nullptr;
  if (!clip) return;
  State& s = state();
  if (isPlaying(s.music, clip)) {
    if (s.fade) s.fade = Fade{nullptr, speed};  // it was fading out
  } else {
    s.fade = Fade{clip, speed};
  }
}

void StopBGM() {
  state().fade.reset();
  state().music.stop();
}

MusicPause::MusicPause() { state().music.pause(); }
MusicPause::~MusicPause() { state().music.play(); }

SoundType lobbySound() {
  const auto chosen = readInt(GameDataManager::cell(GameDataManager::systemDataTemplateID_::CurrentLobbySound, 1));
  return chosen == int(SoundType::BGM_Carrol) ? SoundType::BGM_Carrol : SoundType::BGM_Lobby;
}

void SetLobbySound() { Play(lobbySound()); }

void SetVolue_BGM(float volume) {
  State& s = state();
  s.musicVolume = volume;
  if (!s.fade) s.music.setVolume(volume);
}

void SetVolue_FX(float volume) {
  State& s = state();
  s.effectVolume = volume;
  s.click.setVolume(volume);
  for (Sources* sources : {&s.effects, &s.voices})
    for (Source& source : *sources) source.setVolume(volume);
}

void ClearAudioClipPool() { state().clips.clear(); }

void PlayResourcesLoad(std::string_view path, float volume) {
  if (const ClipRef clip = builtInClip(path)) startClip(findIdle(state().effects), clip, volume * state().effectVolume);
}

void playBuiltInMusic(std::string_view path) { playMusic(builtInClip(path)); }

std::vector<std::string> playing() {
  std::vector<std::string> names;
  const auto add = [&](const Source& source) {
    if (source.playing()) names.push_back(source.clip()->name());
  };
  State& s = state();
  add(s.music), add(s.click);
  for (const Sources* sources : {&s.effects, &s.voices})
    for (const Source& source : *sources) add(source);
  return names;
}

}  // namespace SoundManager
