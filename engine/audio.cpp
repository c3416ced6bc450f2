#include "audio.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <SDL_audio.h>

#include <condition_variable>
#include <future>
#include <thread>

#include "vorbis.h"

namespace audio {
namespace {

std::future<ALCcontext*> opening;
ALCcontext* context = nullptr;
int opened = 0;             // number of devices opened so far; sources and buffers belong to one device
std::atomic<int> decoding;  // number of clips being decoded for the current device

constexpr float minCheckInterval = 5;
// Seconds between two checks of the device (0: no checks), and seconds since the last check.
float checkInterval = 0, sinceCheck = 0;

// True if there is a sound device. OpenAL chooses its output only once, on first use. So it must not be used before the
// sound server runs, which may start after the game.
bool isAnyDevice() {
  const bool any = SDL_AudioInit(nullptr) == 0 && SDL_GetNumAudioDevices(false) != 0;
  SDL_AudioQuit();
  return any;
}

ALCcontext* openDevice() {
  static bool isReported = false;
  ALCdevice* device = isAnyDevice() ? alcOpenDevice(nullptr) : nullptr;
  ALCcontext* opened = device ? alcCreateContext(device, nullptr) : nullptr;
  if (opened) alcMakeContextCurrent(opened);
  else if (!std::exchange(isReported, true)) logs::info("No sound device: playing without sound");
  return opened;
}

bool deviceReady() {
  if (opening.valid() && opening.wait_for(std::chrono::seconds(0)) == std::future_status::ready) context = opening.get();
  return context;
}

// Reopens the device when the sound server starts after the game or restarts. While there is no device, the checks become
// less and less frequent.
void watchDevice(float seconds) {
  sinceCheck += seconds;
  if (checkInterval == 0 || sinceCheck < checkInterval || decoding > 0 || (opening.valid() && !deviceReady())) return;
  sinceCheck = 0;
  ALCint connected = false;
  if (context) alcGetIntegerv(alcGetContextsDevice(context), ALC_CONNECTED, 1, &connected);
  const float next = connected ? minCheckInterval : 2 * checkInterval;
  if (!connected) {
    close();
    open();
  }
  checkInterval = next;
}

std::vector<Source*>& sources() {
  static auto& all = *new std::vector<Source*>;  // never destroyed: sources may outlive other statics
  return all;
}

void fill(ALuint buffer, const Vorbis& sound, const std::vector<int16_t>& samples) {
  alBufferData(buffer, sound.channels() == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.data(),
               ALsizei(samples.size() * sizeof samples[0]), sound.rate());
}

// Decodes a whole file into a buffer on the device.
ALuint decode(std::string_view file) {
  Vorbis sound(file);
  ALuint buffer = 0;
  alGenBuffers(1, &buffer);
  fill(buffer, sound, sound.read(sound.length()));
  return buffer;
}

int64_t number(std::string_view bytes, int size) {
  int64_t value = 0;
  for (int i = 0; i < size; ++i) value |= int64_t(uint8_t(bytes[size_t(i)])) << 8 * i;
  return value;
}

// The first page contains the sample rate, the last one the number of samples.
float lengthOf(std::string_view file) {
  if (file.size() < 58 || !file.starts_with("OggS") || file.substr(28, 7) != "\1vorbis") return 0;
  size_t last = std::min(file.rfind("OggS"), file.size() - 14);
  return float(number(file.substr(last + 6), 8)) / float(number(file.substr(40), 4));
}

}  // namespace

// A clip's data on the device. It is decoded in the background when the clip is first played there.
struct Clip::Sound {
  std::string file;
  std::future<ALuint> decoded;
  ALuint buffer = 0;
  int decodedFor = 0;  // number of the device it was decoded for, as in `opened`

  ~Sound() {
    if (decoded.valid()) buffer = decoded.get();
    if (buffer && context && decodedFor == opened) alDeleteBuffers(1, &buffer);
  }

  void startDecoding() {
    ++decoding;
    decoded = std::async(std::launch::async, [this] {
      const ALuint made = decode(file);
      --decoding;
      return made;
    });
  }

  bool ready() {
    if (std::exchange(decodedFor, opened) != opened) startDecoding();
    if (!decoded.valid()) return true;
    if (decoded.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return false;
    buffer = decoded.get();
    return true;
  }
};

// Decodes music in the background while it plays. So music starts at once, and continues while the game is busy.
class Source::Stream {
 public:
  Stream(std::string_view file, ALuint source, float position, bool loops)
      : source_(source), thread_([=, this](const std::stop_token& stop) { play(stop, file, position, loops); }) {}
  ~Stream() {
    thread_ = {};
    alSourceStop(source_);
    alSourcei(source_, AL_BUFFER, 0);
    alDeleteBuffers(ALsizei(buffers_.size()), buffers_.data());
  }

 private:
  void play(const std::stop_token& stop, std::string_view file, float position, bool loops) {
    constexpr std::chrono::milliseconds bufferLength(500);
    Vorbis sound(file);
    sound.seek(position);
    alGenBuffers(ALsizei(buffers_.size()), buffers_.data());
    std::vector<ALuint> idle(buffers_.begin(), buffers_.end());
    std::mutex mutex;
    std::unique_lock lock(mutex);
    std::condition_variable_any stopped;
    while (!stop.stop_requested()) {
      if (idle.empty()) {
        stopped.wait_for(lock, stop, bufferLength, [] { return false; });
        ALint played = 0;
        alGetSourcei(source_, AL_BUFFERS_PROCESSED, &played);
        idle.resize(size_t(played));
        alSourceUnqueueBuffers(source_, played, idle.data());
        continue;
      }
      const auto samples = sound.read(size_t(sound.rate()) * bufferLength.count() / 1000, loops);
      if (samples.empty()) return;
      fill(idle.back(), sound, samples);
      alSourceQueueBuffers(source_, 1, &idle.back());
      idle.pop_back();
      ALint state = 0;
      alGetSourcei(source_, AL_SOURCE_STATE, &state);
      if (state != AL_PLAYING) alSourcePlay(source_);
    }
  }

  const ALuint source_;
  std::array<ALuint, 4> buffers_{};
  std::jthread thread_;
};

Clip::Clip(std::string name, std::string file) : name_(std::move(name)), length_(lengthOf(file)) {
  if (!(length_ > 0 && length_ < 3600)) throw std::runtime_error("sound " + name_ + " is not Ogg Vorbis");
  sound_ = std::make_unique<Sound>(std::move(file));
}
Clip::Clip(std::string name, float length) : name_(std::move(name)), length_(length) {}
Clip::~Clip() = default;

void open() {
  ++opened;
  checkInterval = minCheckInterval;
  sinceCheck = 0;
  opening = std::async(std::launch::async, openDevice);
}

void close() {
  checkInterval = 0;
  if (opening.valid()) opening.wait();
  if (!deviceReady()) return;
  for (Source* source : sources()) source->detachFromDevice();
  ALCdevice* device = alcGetContextsDevice(context);
  alcMakeContextCurrent(nullptr);
  alcDestroyContext(std::exchange(context, nullptr));
  alcCloseDevice(device);
}

void update(float seconds) {
  watchDevice(seconds);
  for (Source* source : sources()) source->advance(seconds);
}

void suspend(bool away) {
  if (!deviceReady()) return;
  ALCdevice* device = alcGetContextsDevice(context);
  if (away) alcDevicePauseSOFT(device);
  else alcDeviceResumeSOFT(device);
}

Source::Source() { sources().push_back(this); }

Source::~Source() {
  std::erase(sources(), this);
  stream_.reset();
  if (sourceId_ && context) alDeleteSources(1, &sourceId_);
}

void Source::detachFromDevice() {
  stream_.reset();
  sourceId_ = 0;
  startedOnDevice_ = false;
}

void Source::setClip(std::shared_ptr<const Clip> clip) {
  stop();
  if (sourceId_) alSourcei(sourceId_, AL_BUFFER, 0);
  clip_ = std::move(clip);
}

void Source::play() {
  if (!clip_) return;
  playing_ = true;
  startOnDevice();
}

void Source::pause() {
  playing_ = startedOnDevice_ = false;
  stream_.reset();
  if (sourceId_) alSourcePause(sourceId_);
}

void Source::stop() {
  playing_ = startedOnDevice_ = false;
  position_ = 0;
  stream_.reset();
  if (sourceId_) alSourceStop(sourceId_);
}

void Source::setPosition(float seconds) {
  position_ = clip_ ? std::clamp(seconds, 0.f, clip_->length()) : 0;
  restartOnDevice();
}

void Source::setVolume(float volume) {
  volume_ = std::clamp(volume, 0.f, 1.f);
  if (sourceId_) alSourcef(sourceId_, AL_GAIN, volume_);
}

void Source::setLoop(bool loop) {
  loop_ = loop;
  restartOnDevice();
}

// Starts playing on the device, once there is one and the clip is decoded.
void Source::startOnDevice() {
  if (startedOnDevice_ || !clip_->sound_ || !deviceReady()) return;
  constexpr float maxBuffered = 10;  // in seconds; longer clips are streamed
  const bool streams = clip_->length() > maxBuffered;
  if (!streams && !clip_->sound_->ready()) return;
  if (!sourceId_) alGenSources(1, &sourceId_);
  stream_.reset();
  alSourceStop(sourceId_);
  alSourcei(sourceId_, AL_BUFFER, streams ? 0 : ALint(clip_->sound_->buffer));
  alSourcei(sourceId_, AL_LOOPING, loop_ && !streams);
  alSourcef(sourceId_, AL_GAIN, volume_);
  if (streams) {
    stream_ = std::make_unique<Stream>(clip_->sound_->file, sourceId_, position_, loop_);
  } else {
    alSourcef(sourceId_, AL_SEC_OFFSET, position_);
    alSourcePlay(sourceId_);
  }
  startedOnDevice_ = true;
}

// Restarts a source that the device is playing, from its current position.
void Source::restartOnDevice() {
  if (std::exchange(startedOnDevice_, false)) startOnDevice();
}

void Source::advance(float seconds) {
  if (!playing_) return;
  startOnDevice();
  bool waiting = !startedOnDevice_ && clip_->sound_ && (context || opening.valid());
  if (waiting) return;
  position_ += seconds;
  if (position_ < clip_->length()) return;
  if (loop_ && clip_->length() > 0) {
    position_ = std::fmod(position_, clip_->length());
  } else {
    playing_ = startedOnDevice_ = false;  // the device stops by itself: its clock may lag a little
    position_ = 0;
  }
}

}  // namespace audio
