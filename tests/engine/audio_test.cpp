#include "engine/audio.h"

#include <gtest/gtest.h>

#include "engine/files.h"

using namespace audio;

TEST(Audio, PositionsGoWithTheClock) {
  Source music, effect;
  music.setClip(std::make_shared<Clip>("music", 10.f));
  music.setLoop(true);
  effect.setClip(std::make_shared<Clip>("coin", 0.5f));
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
  std::string beep = files::read("tests/engine/beep.ogg");
  EXPECT_EQ(Clip("beep", beep).length(), 0.25f);
  for (const std::string& file : {std::string(), std::string("OggS"), beep.substr(0, 60), beep.substr(1)})
    EXPECT_THROW(Clip("beep", file), std::runtime_error);
}

TEST(Audio, ADevicePlaysAllSources) {
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  setenv("ALSOFT_DRIVERS", "null", 1);
  open();
  auto clip = std::make_shared<Clip>("beep", files::read("tests/engine/beep.ogg"));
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
