#include "audio.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <vorbis/vorbisfile.h>

#include <cstring>
#include <future>

namespace audio {
namespace {

std::future<ALCdevice*> opening;
ALCcontext* context = nullptr;

bool deviceReady() {
  if (!opening.valid() || opening.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
    return context;
  if (ALCdevice* device = opening.get()) {
    context = alcCreateContext(device, nullptr);
    alcMakeContextCurrent(context);
  } else {
    logs::info("No sound device: the game plays in silence");
  }
  return context;
}

std::vector<Source*>& sources() {
  static std::vector<Source*> all;
  return all;
}

// Reads Ogg Vorbis out of memory.
class Ogg {
 public:
  explicit Ogg(std::string_view data) : rest_(data), data_(data) {
    ov_callbacks callbacks{read, seek, nullptr, tell};
    if (ov_open_callbacks(this, &file_, nullptr, 0, callbacks) != 0)
      throw std::runtime_error("no Ogg Vorbis");
  }
  ~Ogg() { ov_clear(&file_); }
  Ogg(const Ogg&) = delete;

  int channels() { return ov_info(&file_, -1)->channels; }
  int rate() { return int(ov_info(&file_, -1)->rate); }
  size_t frames() { return size_t(std::max<ogg_int64_t>(ov_pcm_total(&file_, -1), 0)); }

  std::vector<char> samples() {
    std::vector<char> samples(frames() * size_t(channels()) * 2);
    size_t done = 0;
    int section;
    while (done < samples.size()) {
      long count = ov_read(&file_, samples.data() + done, int(std::min<size_t>(samples.size() - done, 65536)),
                           0, 2, 1, &section);
      if (count == OV_HOLE) continue;
      if (count <= 0) break;
      done += size_t(count);
    }
    samples.resize(done);
    return samples;
  }

 private:
  static size_t read(void* target, size_t size, size_t count, void* ogg) {
    auto& rest = static_cast<Ogg*>(ogg)->rest_;
    count = std::min(count, rest.size() / size);
    std::memcpy(target, rest.data(), size * count);
    rest.remove_prefix(size * count);
    return count;
  }
  static int seek(void* ogg, ogg_int64_t offset, int from) {
    auto& self = *static_cast<Ogg*>(ogg);
    if (from == SEEK_CUR) offset += tell(ogg);
    if (from == SEEK_END) offset += ogg_int64_t(self.data_.size());
    if (offset < 0 || size_t(offset) > self.data_.size()) return -1;
    self.rest_ = self.data_.substr(size_t(offset));
    return 0;
  }
  static long tell(void* ogg) {
    auto& self = *static_cast<Ogg*>(ogg);
    return long(self.data_.size() - self.rest_.size());
  }

  std::string_view rest_, data_;
  OggVorbis_File file_;
};

uint32_t number(std::string_view bytes, size_t at, size_t size) {
  uint32_t value = 0;
  for (size_t i = 0; i < size && at + i < bytes.size(); ++i)
    value |= uint32_t(uint8_t(bytes[at + i])) << 8 * i;
  return value;
}

}  // namespace

// What the device needs of a clip: its samples, which become a buffer when it's first played. Music is
// decoded beside the game.
struct Clip::Sound {
  std::string file;
  std::string_view samples;  // none: `file` is Ogg Vorbis
  int channels = 1, rate = 44100;
  std::future<std::vector<char>> decoding;
  ALuint buffer = 0;

  explicit Sound(std::string content) : file(std::move(content)) {
    std::string_view bytes = file;
    if (!bytes.starts_with("RIFF") || bytes.substr(8, 4) != "WAVE") {
      Ogg ogg(bytes);
      channels = ogg.channels();
      rate = ogg.rate();
      return;
    }
    int bits = 0;
    for (size_t at = 12; at + 8 <= bytes.size() && samples.empty();) {
      size_t size = number(bytes, at + 4, 4);
      if (bytes.substr(at, 4) == "fmt ") {
        channels = int(number(bytes, at + 10, 2));
        rate = int(number(bytes, at + 12, 4));
        bits = int(number(bytes, at + 22, 2));
      }
      if (bytes.substr(at, 4) == "data") samples = bytes.substr(at + 8, size);
      at += 8 + size + size % 2;
    }
    if (samples.empty() || bits != 16 || channels < 1 || channels > 2 || rate < 1)
      throw std::runtime_error("no WAV with 16 bits");
    samples = samples.substr(0, samples.size() / frame() * frame());
  }

  ~Sound() {
    if (buffer && context) alDeleteBuffers(1, &buffer);
  }

  size_t frame() const { return size_t(channels) * 2; }
  float length() const {
    return float(samples.empty() ? Ogg(file).frames() : samples.size() / frame()) / float(rate);
  }

  bool ready() {
    if (buffer) return true;
    if (!samples.empty()) {
      fill(samples);
    } else if (!decoding.valid()) {
      decoding = std::async(std::launch::async, [this] { return Ogg(file).samples(); });
    } else if (decoding.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
      auto decoded = decoding.get();
      fill({decoded.data(), decoded.size()});
    }
    return buffer;
  }

  void fill(std::string_view pcm) {
    alGenBuffers(1, &buffer);
    alBufferData(buffer, channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, pcm.data(),
                 ALsizei(pcm.size()), rate);
    samples = {};
    file = {};
  }
};

Clip::Clip(std::string name, std::string file) : name_(std::move(name)) {
  try {
    sound_ = std::make_unique<Sound>(std::move(file));
    length_ = sound_->length();
  } catch (const std::exception& error) {
    throw std::runtime_error("sound " + name_ + ": " + error.what());
  }
}
Clip::Clip(std::string name, float length) : name_(std::move(name)), length_(length) {}
Clip::~Clip() = default;

void open() {
  opening = std::async(std::launch::async, [] { return alcOpenDevice(nullptr); });
}

void close() {
  if (opening.valid()) opening.wait();
  if (!deviceReady()) return;
  ALCdevice* device = alcGetContextsDevice(context);
  alcMakeContextCurrent(nullptr);
  alcDestroyContext(std::exchange(context, nullptr));
  alcCloseDevice(device);
}

void update(float seconds) {
  for (Source* source : sources()) source->advance(seconds);
}

void suspend(bool away) {
  if (!deviceReady()) return;
  ALCdevice* device = alcGetContextsDevice(context);
  if (away)
    alcDevicePauseSOFT(device);
  else
    alcDeviceResumeSOFT(device);
}

Source::Source() { sources().push_back(this); }

Source::~Source() {
  std::erase(sources(), this);
  if (device_ && context) alDeleteSources(1, &device_);
}

void Source::setClip(std::shared_ptr<const Clip> clip) {
  stop();
  if (device_) alSourcei(device_, AL_BUFFER, 0);
  clip_ = std::move(clip);
}

void Source::play() {
  if (!clip_) return;
  playing_ = true;
  follow();
}

void Source::pause() {
  playing_ = heard_ = false;
  if (device_) alSourcePause(device_);
}

void Source::stop() {
  playing_ = heard_ = false;
  position_ = 0;
  if (device_) alSourceStop(device_);
}

void Source::setPosition(float seconds) {
  position_ = clip_ ? std::clamp(seconds, 0.f, clip_->length()) : 0;
  if (heard_) alSourcef(device_, AL_SEC_OFFSET, position_);
}

void Source::setVolume(float volume) {
  volume_ = std::clamp(volume, 0.f, 1.f);
  if (device_) alSourcef(device_, AL_GAIN, volume_);
}

void Source::setLoop(bool loop) {
  loop_ = loop;
  if (device_) alSourcei(device_, AL_LOOPING, loop_);
}

// Lets the device play what this source plays, as soon as there is a device and the clip is decoded.
void Source::follow() {
  if (heard_ || !clip_->sound_ || !deviceReady() || !clip_->sound_->ready()) return;
  if (!device_) alGenSources(1, &device_);
  alSourceStop(device_);
  alSourcei(device_, AL_BUFFER, ALint(clip_->sound_->buffer));
  alSourcei(device_, AL_LOOPING, loop_);
  alSourcef(device_, AL_GAIN, volume_);
  alSourcef(device_, AL_SEC_OFFSET, position_);
  alSourcePlay(device_);
  heard_ = true;
}

void Source::advance(float seconds) {
  if (!playing_) return;
  follow();
  bool waiting = !heard_ && clip_->sound_ && (context || opening.valid());
  if (waiting) return;
  position_ += seconds;
  if (position_ < clip_->length()) return;
  if (loop_ && clip_->length() > 0) {
    position_ = std::fmod(position_, clip_->length());
  } else {
    playing_ = heard_ = false;  // the device finishes by itself: its clock may be a little behind
    position_ = 0;
  }
}

}  // namespace audio
