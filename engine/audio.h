// Sound: clips, and sources that play them. Positions follow the game's clock, so they also advance on a machine without a
// sound device.
#pragma once

namespace audio {

void open();  // opens the sound device in the background; while there is none, everything is silent
void close();
void update(float seconds);  // once a tick
void suspend(bool away);     // pauses all sound while the game is in the background

class Clip {
 public:
  Clip(std::string name, std::string file);  // Ogg Vorbis; throws if it isn't
  Clip(std::string name, float length);      // silence
  ~Clip();
  const std::string& name() const { return name_; }
  float length() const { return length_; }  // seconds

 private:
  friend class Source;
  struct Sound;
  std::string name_;
  float length_;
  std::unique_ptr<Sound> sound_;
};

// Plays one clip. Any number of sources can play at the same time.
class Source {
 public:
  Source();
  ~Source();
  Source(const Source&) = delete;

  void setClip(std::shared_ptr<const Clip> clip);  // stops the current clip
  const std::shared_ptr<const Clip>& clip() const { return clip_; }

  void play();  // from the current position; stop() and the end of the clip set it back to 0
  void pause();
  void stop();
  bool playing() const { return playing_; }

  float position() const { return position_; }  // seconds
  void setPosition(float seconds);
  float volume() const { return volume_; }  // 0 to 1
  void setVolume(float volume);
  void setLoop(bool loop);

 private:
  friend void update(float seconds);
  friend void close();
  class Stream;
  void startOnDevice();
  void restartOnDevice();
  void detachFromDevice();  // for a device that closes, which also frees its source
  void advance(float seconds);

  std::shared_ptr<const Clip> clip_;
  float position_ = 0, volume_ = 1;
  bool playing_ = false, loop_ = false;
  bool startedOnDevice_ = false;  // true while the device plays it
  unsigned sourceId_ = 0;         // ID of the source on the device; 0: none yet
  std::unique_ptr<Stream> stream_;
};

}  // namespace audio
