// The music rests as long as this lives, and goes on from there.
#pragma once

namespace SoundManager {

class MusicPause {
 public:
  MusicPause();
  ~MusicPause();
  MusicPause(const MusicPause&) = delete;
};

}  // namespace SoundManager
