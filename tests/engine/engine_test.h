// Tests of the engine alone. Each test starts with an empty object tree and records logged errors.
#pragma once
#include <gtest/gtest.h>

#include "engine/loop.h"

struct EngineTest : testing::Test {
  std::vector<std::string> errors;
  void SetUp() override {
    logs::resetErrorOnce();
    logs::setSink([this](logs::Level, std::string_view text) { errors.emplace_back(text); });
  }
  void TearDown() override {
    Loop::reset();
    logs::setSink({});
  }
  static void run(int ticks) {
    while (ticks--) Loop::tick();
  }
};

// Fails a test that logs errors, unless it clears them.
struct QuietEngineTest : EngineTest {
  void TearDown() override {
    EngineTest::TearDown();
    for (const auto& error : errors) ADD_FAILURE() << error;
  }
};
