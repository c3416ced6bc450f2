#include "engine/audio.h"

#include <gtest/gtest.h>

using namespace audio;

namespace {

std::string wav(int rate, int frames) {
  std::string file;
  auto number = [&](int value, int bytes) {
    for (int i = 0; i < bytes; ++i) file += char(value >> 8 * i);
  };
  file += "RIFF", number(36 + frames * 2, 4), file += "WAVEfmt ", number(16, 4), number(1, 2), number(1, 2);
  number(rate, 4), number(rate * 2, 4), number(2, 2), number(16, 2), file += "data", number(frames * 2, 4);
  return file + std::string(size_t(frames) * 2, '\0');
}

}  // namespace

TEST(Audio, PositionsGoWithTheClock) {
  Source music, effect;
  music.setClip(std::make_shared<Clip>("music", 10.f));
  music.setLoop(true);
  effect.setClip(std::make_shared<Clip>("coin", wav(1000, 500)));
  EXPECT_EQ(effect.clip()->length(), 0.5f);
  effect.setPosition(0.25f);
  music.play();
  effect.play();
  update(0.125f);
  EXPECT_EQ(effect.position(), 0.375f);
  effect.pause();
  update(1);
  EXPECT_FALSE(effect.playing());
  EXPECT_EQ(effect.position(), 0.375f);
  effect.play();
  update(0.125f);
  EXPECT_FALSE(effect.playing());
  EXPECT_EQ(effect.position(), 0);  // ready to play again
  update(9.75f);
  EXPECT_TRUE(music.playing());
  EXPECT_EQ(music.position(), 1);
  music.stop();
  EXPECT_EQ(music.position(), 0);
}

TEST(Audio, DamagedClipsAreRefused) {
  for (const std::string& file :
       {std::string(), std::string("RIFF"), wav(1000, 0), std::string("OggS and nothing behind it")})
    EXPECT_THROW(Clip("coin", file), std::runtime_error);
  EXPECT_EQ(Clip("coin", wav(1000, 500).substr(0, 244)).length(),
            0.1f);  // cut off: what is there can be heard
}

TEST(Audio, ADevicePlaysAllSources) {
  setenv("ALSOFT_DRIVERS", "null", 1);
  open();
  auto clip = std::make_shared<Clip>("coin", wav(1000, 500));
  std::vector<std::unique_ptr<Source>> sources(62);
  for (auto& source : sources) {
    source = std::make_unique<Source>();
    source->setClip(clip);
    source->play();
  }
  auto waiting = [&] { return sources.back()->position() == 0; };
  for (int i = 0; i < 500 && waiting(); ++i) {
    update(0.125f);
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
  }
  for (auto& source : sources) EXPECT_EQ(source->position(), 0.125f);
  suspend(true);
  suspend(false);
  close();
}
