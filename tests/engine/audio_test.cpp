#include "engine/audio.h"

#include <gtest/gtest.h>

#include "engine/files.h"
#include "engine/vorbis.h"

using namespace audio;

TEST(Audio, PositionsFollowTheClock) {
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
  EXPECT_EQ(effect.position(), 0);  // reset for the next play
  update(9.75f);
  EXPECT_TRUE(music.playing());
  EXPECT_EQ(music.position(), 1);
  music.stop();
  EXPECT_EQ(music.position(), 0);
}

TEST(Audio, RejectsDamagedClips) {
  std::string beep = files::read("tests/engine/beep.ogg");
  EXPECT_EQ(Clip("beep", beep).length(), 0.25f);
  for (const std::string& file : {std::string(), std::string("OggS"), beep.substr(0, 60), beep.substr(1)})
    EXPECT_THROW(Clip("beep", file), std::runtime_error);
}

TEST(Audio, DecodesInPiecesWithoutGaps) {
  const std::string file = files::read("tests/engine/beep.ogg");
  Vorbis beep(file);
  const auto whole = beep.read(beep.length());
  ASSERT_EQ(whole.size(), beep.length() * size_t(beep.channels()));
  EXPECT_TRUE(beep.read(1).empty());
  beep.seek(0.125f);
  std::vector<int16_t> pieces, rounds(whole.begin() + long(whole.size() / 2), whole.end());
  for (int i = 0; i < 3; ++i) rounds.insert(rounds.end(), whole.begin(), whole.end());
  while (pieces.size() < rounds.size()) std::ranges::copy(beep.read(1000, true), std::back_inserter(pieces));
  pieces.resize(rounds.size());
  EXPECT_EQ(pieces, rounds) << "the loop must have no gap";
  EXPECT_TRUE(Vorbis("no sound").read(1000, true).empty());
}

TEST(Audio, DevicePlaysAllSources) {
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
  Source music;
  music.setLoop(true);
  music.setClip(
      std::make_shared<Clip>("music", files::read(files::shippedFolder() / "builtin/sounds/Defalut/Sound/BGM_Title.ogg")));
  auto waiting = [&] { return sources.back()->position() == 0; };
  for (int i = 0; i < 500 && waiting(); ++i) {
    update(0.125f);
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
  }
  for (auto& source : sources) EXPECT_EQ(source->position(), 0.125f);
  music.play();
  EXPECT_EQ(music.position(), 0);
  update(0.125f);
  EXPECT_EQ(music.position(), 0.125f) << "playback must start before all of it is decoded";
  music.setPosition(95);
  music.pause();
  music.play();
  suspend(true);
  suspend(false);
  close();
}
