// Which sounds are heard when many play at once. Positions follow the game's clock, even without a sound device.
#include <gtest/gtest.h>

#include "core/game_data.h"
#include "core/plain_content.h"
#include "core/resources.h"
#include "core/sound_manager.h"
#include "engine/clock.h"
#include "engine/loop.h"
#include "ui/sound_button.h"
#include "wire/game_data.h"

namespace {

struct Sound : testing::Test {
  void SetUp() override {
    ResourceLoader::openFiles("content");
    std::string text = "5,True";
    for (const auto& shape : wire::tableShapes)
      text += std::string("|") + (std::string_view(shape.name) == "soundtemplate" ? table : "");
    ASSERT_TRUE(GameDataManager::LoadGameData(text + "|1"));
  }
  void TearDown() override {
    ResourceLoader::UnloadResourceAll();
    Loop::reset();
  }
  static void run(float seconds) {
    for (int i = 0; i < int(std::lround(seconds * Clock::ticksPerSecond)); ++i) Loop::tick();
  }
  static auto playingCount(std::string_view name) { return std::ranges::count(SoundManager::playing(), name); }

  const std::string table =
      "&1,2,BGM,BGM_Lobby,&2,3,BGM,BGM_Battle,&3,33,SE,SE_Reward,&4,120,SE,Shot_Normal,&5,301,Voice,Voice_firelizard,&6,153,"
      "SE,"
      "SE_DirectKill,";
};

TEST_F(Sound, EffectsReplaceLatestSoundWhenBusy) {
  for (int i = 0; i < 40; ++i) SoundManager::Play(SoundType::Shot_Normal);
  EXPECT_EQ(playingCount("Shot_Normal"), 30);
  SoundManager::Play(SoundType::SE_Reward);
  SoundManager::Play(SoundType::SE_DirectKill);
  EXPECT_EQ(SoundManager::playing().size(), 30u);
  EXPECT_EQ(playingCount("SE_Reward") + playingCount("SE_DirectKill"), 1)
      << "the second sound must replace the latest one, which is the reward";
  SoundManager::Play(SoundType::SE_ButtonClick);
  EXPECT_EQ(playingCount("SE_ButtonClick"), 1);
}

TEST_F(Sound, RepeatedEffectsAreLimited) {
  for (int i = 0; i < 60; ++i) {
    SoundManager::Play(SoundType::SE_Reward);
    run(1.f / Clock::ticksPerSecond);
  }
  EXPECT_LE(playingCount("SE_Reward"), 10);
  EXPECT_GT(playingCount("SE_Reward"), 1);
}

TEST_F(Sound, VoiceDoesNotOverlapItselfByDefault) {
  SoundManager::Play(SoundType::Voice_firelizard);
  SoundManager::Play(SoundType::Voice_firelizard);
  EXPECT_EQ(playingCount("Voice_firelizard"), 1);
  SoundManager::PlayDoubleVoice(SoundType::Voice_firelizard);
  EXPECT_EQ(playingCount("Voice_firelizard"), 2);
  SoundManager::Play(SoundType::Voice_leeds);  // has no row in the table
  EXPECT_EQ(SoundManager::playing().size(), 2u);
}

TEST_F(Sound, TouchButtonsSoundOnPress) {
  const auto button = create("Button").add<SoundtouchButton>();
  button->press(true);
  EXPECT_EQ(playingCount("SE_ButtonClick"), 1);
  run(2);
  button->press(false);
  EXPECT_EQ(playingCount("SE_ButtonClick"), 0);
}

TEST_F(Sound, MusicFadesBetweenTracks) {
  SoundManager::Play(SoundType::BGM_Lobby);
  SoundManager::BGMFadeInOutSoundChange(SoundType::BGM_Battle);
  run(0.5f);
  EXPECT_EQ(playingCount("BGM_Lobby"), 1);
  run(1.8f);
  EXPECT_EQ(playingCount("BGM_Battle"), 1);
  SoundManager::BGMFadeInOutSoundChange(SoundType::BGM_Lobby);
  run(0.3f);
  SoundManager::BGMFadeInOutSoundChange(SoundType::BGM_Battle);  // back to the battle's music during the fade
  run(3);
  EXPECT_EQ(playingCount("BGM_Battle"), 1);
  SoundManager::BGMFadeInOutSoundChange(SoundType::BGM_Lobby);
  SoundManager::Play(SoundType::BGM_Battle);  // cancels the fade
  run(3);
  EXPECT_EQ(playingCount("BGM_Battle"), 1);
  SoundManager::Play(SoundType::SE_Reward, 0.5f);
  run(0.4f);
  EXPECT_EQ(playingCount("SE_Reward"), 0);
  run(0.2f);
  EXPECT_EQ(playingCount("SE_Reward"), 1);
}

}  // namespace
