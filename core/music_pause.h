// Pauses the music while this object exists.
#pragma once

namespace SoundManager {

class MusicPause {
 public:
  MusicPause();
  ~MusicPause();
  MusicPause(const MusicPause&) = delete;
};

}  // namespace SoundManager
