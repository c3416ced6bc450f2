// Loads the game's content and tables before each test. A logged error fails the test unless the test clears `errors`.
#pragma once
#include <gtest/gtest.h>

#include "core/game_data.h"
#include "core/plain_content.h"
#include "engine/clock.h"
#include "engine/loop.h"
#include "engine/templates.h"
#include "server/content.h"

struct GameTest : testing::Test {
  std::vector<std::string> errors;

  void SetUp() override {
    logs::resetErrorOnce();
    logs::setSink([this](logs::Level level, std::string_view text) {
      if (level == logs::Level::error) errors.emplace_back(text);
    });
    PlainContent::open();
    static const server::Content tables(files::shippedFolder() / "data");
    ASSERT_TRUE(GameDataManager::LoadGameData(tables.gameData()));
  }
  void TearDown() override {
    for (const std::string& error : errors) ADD_FAILURE() << error;
    setTemplateSource({});
    Loop::reset();
    logs::setSink({});
  }
  static void run(float seconds) {
    for (int i = 0; i < int(std::lround(seconds * Clock::ticksPerSecond)); ++i) Loop::tick();
  }
};
