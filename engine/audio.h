// Sound: clips, and sources that play them. Positions go with the game's clock, so they are the same on a
// machine without a sound device, which plays in silence.
#pragma once

namespace audio {

void open();  // looks for the sound device in the background; until then, and while it is gone, all is silent
void close();
void update(float seconds);  // once a tick
void suspend(bool away);     // all sound rests while the game is away

class Clip {
 public:
  Clip(std::string name, std::string file);  // Ogg Vorbis; throws when it isn't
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

// One of the sounds that can be heard at once.
class Source {
 public:
  Source();
  ~Source();
  Source(const Source&) = delete;

  void setClip(std::shared_ptr<const Clip> clip);  // ends what it played
  const std::shared_ptr<const Clip>& clip() const { return clip_; }

  void play();  // from its position on, which is 0 again after a stop and at the end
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
  void follow();
  void begin();
  void leaveDevice();  // its own source there ends with it
  void advance(float seconds);

  std::shared_ptr<const Clip> clip_;
  float position_ = 0, volume_ = 1;
  bool playing_ = false, loop_ = false;
  bool heard_ = false;   // the device plays it
  unsigned device_ = 0;  // the device's source
  std::unique_ptr<Stream> stream_;
};

}  // namespace audio
